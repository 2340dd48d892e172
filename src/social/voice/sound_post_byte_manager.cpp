#include "social/voice/sound_post_byte_manager.h"

#include "base/codec/json.h"
#include "core/ground.h"
#include "net/loads/cnet.h"
#include "social/chat/chat_markup.h"

namespace social {

using base::Value;

// The file comes first: one that cannot be made costs nothing.
void SoundPostByteManager::Send(int ms, int channel, const std::string& target) {
  if (!speech_.MaySpeak(channel, target)) return;
  const auto say = [this, ms, channel, target, uid = game_.session.uid](const std::string& id) {
    if (game_.session.uid != uid) return;  // another player has come meanwhile
    if (record_.SendSoundMessage(id, channel, target, ms)) return;
    record_.AppendText(record_.config().notConnected);
  };
  voices_.startMP3Encoder(
      {this, [this, say](const SoundRecordManager::Mp3& mp3) {
         voices_.takeOffGold({this, [this, say, mp3] { postSoundByte(mp3, {this, say}); }});
       }});
}

void SoundPostByteManager::postSoundByte(const SoundRecordManager::Mp3& mp3,
                                         base::Callback<const std::string&> stored) {
  if (game_.ground.net.domainUrl().empty()) return;
  const auto answered = [stored = std::move(stored)](const Value& reply, const net::Request&) {
    const auto bytes = reply.bytes();
    const std::string id =
        bytes ? base::ParseJson(bytes->view())["returndata"]["sid"].textOr("") : "";
    if (IsVoiceId(id)) stored(id);
  };
  game_.ground.net.LoadURL({.address = "chat/save.php",
                            .method = platform::net::Method::Post,
                            .body = std::string(mp3->view())},
                           net::TYPE_BINARY, {this, answered},
                           {this, [](const std::string&, const net::Request&) {}},
                           {.style = net::STYLE_LOADER | net::STYLE_DOMAIN});
}

}  // namespace social
