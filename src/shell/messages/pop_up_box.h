// pop_up_box.h
// The message box of the game: somebody's head, a title in a bubble, a text, and below it options,
// a line to type in and up to two buttons. One without buttons closes by a tap beside it.
#pragma once

#include "core/msg_item.h"
#include "ui/sl_ui_maker.h"

namespace shell {

class PopUpBox : public base::Host {
 public:
  explicit PopUpBox(ui::SLUIMaker& maker) : maker_(maker) {}

  // In place of the one on show. `callBack` hears each answer; its owner closes the box.
  void Refresh(const core::Message& message, base::Callback<const core::MsgAnswer&> callBack);
  // Plays its way out.
  void Hide(const base::Callback<>& done);

  const base::PropertyTable& properties() const override;

 private:
  static constexpr char kModule[] = "msgBox";
  enum class Place { Centre, Top };

  void AddTitle(const std::string& title);
  void AddInfo(const std::string& info, Place place);
  void AddOptions(const std::vector<std::string>& options, int chosen);
  void AddInput(const std::string& input, Place place);
  void AddButtons(const std::vector<std::string>& captions);
  void AddItem(std::initializer_list<std::pair<std::string_view, base::Value>> description);
  std::string PictureOf(const std::string& text) const;

  void LoadHead(int headId);
  void Show(base::Ref<base::Bytes> head);
  void ArmOutsideTap();
  void Clear();

  void OnTouch(const ui::ItemTouch& touch);
  void Choose(int option);
  void InputCallBack(const std::string& text) { inputStr_ = text; }

  ui::SLUIMaker& maker_;
  base::Callback<const core::MsgAnswer&> callback_;
  base::Value items_;
  bool shown_ = false, btnFlag_ = false;
  int sltOption_ = 0, optionLen_ = 0;
  std::string inputStr_;
  int headIndex_ = -1;     // the one of two that happened to come
  double saveTime_ = 0;    // ms: since when
  std::string key_;        // of the call that arms the tap beside
  base::Scope scope_;      // of the box on show
  base::Scope closing_;    // touches wait meanwhile
};

}  // namespace shell
