// slots.h
// What rooms above the shell do for it. They fill their slots at the program's start; an empty one
// is skipped, so the game starts and signs in without them.
#pragma once

#include "core/slots.h"
#include "platform/draw2d/texture/bitmap.h"
#include "platform/draw2d/tree/container.h"

namespace shell {

// How a store channel answered a sign-in or a payment.
struct ChannelAnswer {
  static constexpr int kDone = 0, kNoChannel = 2;
  static constexpr int kOwnAccounts = -1;  // this store signs nobody in

  int code = kNoChannel;
  std::string account = {}, password = {};  // after a sign-in
};

// Who enters the chat.
struct ChatPlayer {
  std::string uid, name;
  std::string groupID = "-1";  // of the guild; "-1": none
  std::string configURL = {};  // where the chat server's address stands
  std::string proof = {};      // that he is the one who has signed in; see protocol/chat.h
  int vipLevel = 1;
};

// A video over the whole screen.
class VideoPlayer : public platform::draw2d::Container {
 public:
  // What ends it early: nothing, a tap, or a second tap soon after the first.
  enum { kNever, kTap, kSecondTap };
  virtual void AllowSkip(int how) = 0;
  // `finished` may be told more than once.
  virtual void Play(const std::string& file, base::Callback<> finished) = 0;
};

struct Slots {
  core::Slot<void()> InitBaseClase;  // what fights set up once in a run

  // The fight that a new player sees before the hub; it finishes the step "newPlayer".
  core::Slot<void()> BeginFirstFight;

  // With the device's camera, whose view covers the screen; a missing photo: the player gave up.
  // False, and no photo comes: there is no camera.
  core::Slot<bool(base::Callback<const base::Ref<platform::draw2d::Bitmap>&>)> TakePhoto;

  // Without a player a video has ended as soon as it begins.
  core::Slot<base::Ref<VideoPlayer>()> MakeVideoPlayer;
  // A film that is told with figures, from this folder. It takes the loading screen away itself,
  // and goes on when that is gone.
  core::Slot<void(const std::string& folder, base::Callback<base::Callback<>> hideProgress,
                  base::Callback<> ended)>
      PlayGuideMovie;

  struct Channel {
    core::Slot<void(const base::Value& versions, const base::Value& operators,
                    const base::Value& platforms)>
        SetPlatFormCfg;
    core::Slot<void(const base::Value& table)> propCfg;  // of the items
    core::Slot<void(base::Callback<const ChannelAnswer&>)> Login;
    core::Slot<void()> EnterUserCenter;
    core::Slot<void(const std::string& product, int number, base::Callback<const ChannelAnswer&>)>
        Pay;
  } channel;

  struct Chat {
    core::Slot<void(const ChatPlayer& player)> Start;         // anew, for this player
    core::Slot<void(const ChatPlayer& player)> ResetAccount;  // another name, another guild
    core::Slot<void()> MakeUp;  // for what a bad line has cost; at each heartbeat
    core::Slot<void(const base::Value& words)> SetFilterKeys;
    core::Slot<std::string(std::string_view face)> GetIconDesc;  // what a face says in words
  } chat;
};

}  // namespace shell
