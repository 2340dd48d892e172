#include "social/mail/mail.h"

#include "base/properties/properties_builder.h"
#include "base/text/text.h"
#include "core/player/menu_badges.h"
#include "core/server/doubt.h"
#include "core/states/state_records.h"
#include "core/tables.h"
#include "social/mail/proxy_mail.h"
#include "ui/widgets/base/rect_value.h"

namespace social {

namespace {

constexpr const char *kModule = "mail", *kList = "mailContain", *kTabs = "MainSelectTab";
constexpr int kHelp = 3;

std::string KeyOf(std::size_t row) { return "mail_" + std::to_string(row); }

}  // namespace

Mail::Mail(core::GameManager& game, ui::SLUIMaker& maker)
    : BaseUi(game), maker_(maker), panel_(maker, *this, "res/cfg/uiConfigMail.cfg", kModule) {
  panel_.onBuilt = {this, &Mail::OnBuilt};
  panel_.onShown = {this, &Mail::AskForLetters};
  panel_.onHidden = [this] { SetState(core::STATE_HOUSE); };
  panel_.onTouch = {this, &Mail::OnTouch};
}

const base::PropertyTable& Mail::properties() const {
  static const base::PropertyTable table =
      base::PropertyTable::Of<Mail>("Mail", &Node::Properties())
          .Method<&Mail::selectTabFun>("selectTabFun", base::kData);
  return table;
}

// ---- From opening to closing

void Mail::init() {
  const auto& state = GetStateItem<core::MailState>();
  letters_.Open(state.newMailNum, state.newTalk);
  tab_ = state.nowMsgIndex;
  const auto proxy = GetProxy<ProxyMail>();
  proxy->onLetters = opening.Guard([this](const Value& letters) {
    letters_.TakeLetters(letters, game.tables["propsCon"], static_cast<double>(GetTime()));
    hasLetters_ = true;
    refresh();
  });
  proxy->onConversations = opening.Guard([this](const Value& conversations) {
    letters_.TakeConversations(conversations);
    hasConversations_ = true;
    refresh();
  });
  proxy->onGifts = opening.Guard([this](const Value& answer) {
    letters_.TakeGiftAnswer(answer, game.tables["propsCon"]);
    refresh();
  });
  proxy->onLost = opening.Guard([this] {
    misses_ = !hasLetters_ || !hasConversations_;
    refresh();
  });
  opening.Own(AddEventListener(core::ModuleConfige::shell, core::kCaughtUp,
                               [this](core::NoticeEvent&) { AskAgain(); }));
  panel_.Open();
}

// The list flashes as another tab is chosen.
void Mail::OnBuilt() {
  const Value area = ui::ValueOf(maker_.GetItemArea(kModule, kList));
  if (const auto tabs = maker_.GetItemByKey(kModule, kTabs)) {
    tabs->SetProperty("tabItemBlinkAreas", Value::List({area, area, area, area}));
  }
}

void Mail::AskForLetters() {
  misses_ = false;
  if (!hasLetters_) GetProxy<ProxyMail>()->getSystemMsg();
  if (!hasConversations_) GetProxy<ProxyMail>()->getChatMsg();
}

// Somebody's answer was lost: the letters may be others now.
void Mail::AskAgain() {
  if (panel_.isBuilt()) GetProxy<ProxyMail>()->Renew();
}

// The mark on the hub's button went with the tap, and comes back for what was not seen.
void Mail::release() {
  game.badges.ReturnMail(letters_.missingMail(), letters_.missesTalk());
  letters_ = {};
  CloseDialogs();
  letter_ = {};
  talk_ = {};
  ClearRows();
  panel_.Close();
  hasLetters_ = hasConversations_ = misses_ = false;
}

void Mail::CloseDialogs() {
  if (letter_) letter_->Leave();
  if (talk_) talk_->Leave();
  if (const auto writing = std::exchange(writing_, {})) writing->RemoveFromParent();
}

// ---- The list

void Mail::refresh() {
  if (hasLetters_) game.badges.SetGifts(letters_.hasGifts());
  if (!misses_ && !(hasLetters_ && hasConversations_)) return;
  if (tab_ < 0 || tab_ >= Letters::kTabs) tab_ = letters_.firstNewTab();
  maker_.CallItemFun(kModule, kTabs, "SetSelectTab", {tab_});
  letters_.See(tab_);
  for (int tab = 0; tab < Letters::kTabs; ++tab) {
    const bool giftWaits = tab == Letters::kGifts && tab != tab_ && letters_.hasGifts();
    panel_.Set("newTag" + std::to_string(tab), {{"visible", giftWaits || letters_.hasNew(tab)}});
  }
  ClearRows();
  const auto add = [this](const MailRow& row, bool isNew) {
    constexpr int kApart = 80;
    const auto item = MakeRef<MailItem>(maker_, row, isNew);
    const Value place = Value::Record({{"key", KeyOf(rows_.size())},
                                       {"y", kApart * double(rows_.size())},
                                       {"event", 1},
                                       {"noResetBase", true}});
    maker_.AddItemToModule(kModule, item, place, kList);
    rows_.push_back(item);
  };
  for (const MailRow& row : letters_.rows(tab_)) add(row, letters_.isNew(tab_, row));
  const bool isKnown = tab_ == Letters::kFriends ? hasConversations_ : hasLetters_;
  if (rows_.empty() && isKnown) add({.title = "暂无邮件"}, false);
}

void Mail::ClearRows() {
  for (std::size_t i = 0; i < rows_.size(); ++i) maker_.RemoveItemFromModule(kModule, KeyOf(i));
  rows_.clear();
}

// What did not arrive is asked for again.
void Mail::selectTabFun(const std::string&, const std::string& tab) {
  tab_ = Value(tab).toInt();
  misses_ ? AskForLetters() : refresh();
}

void Mail::OnTouch(const ui::ItemTouch& touch) {
  if (touch.type != ui::SLMouseEvent::TYPE_CLICK) return;
  if (touch.key == "uiHelpBtn") return ShowHelp(kHelp);
  if (touch.key == "close") return panel_.Hide();
  constexpr std::string_view kRow = "mail_";
  if (touch.key.starts_with(kRow)) OpenRow(Value(touch.key.substr(kRow.size())).toInt());
}

// ---- A letter, or a conversation

void Mail::OpenRow(int index) {
  const auto& rows = letters_.rows(tab_);
  if (index < 0 || index >= int(rows.size())) return;
  chosen_ = rows[index];
  letters_.Read(tab_, chosen_);
  rows_[index]->SetRead();
  if (tab_ == Letters::kFriends) {
    constexpr int kMost = 20;
    return GetProxy<ProxyMail>()->getChatWithOtherMsg(
        kMost, chosen_.id, opening.Guard([this](const Value& texts) { OpenConversation(texts); }));
  }
  CloseDialogs();
  letter_ = MakeRef<LetterBox>(maker_, chosen_,
                               base::Callback<LetterBox::Answer>{this, &Mail::OnLetterAnswer});
  letter_->Open();
}

void Mail::OnLetterAnswer(LetterBox::Answer answer) {
  CloseDialogs();
  if (answer == LetterBox::kTake) GetProxy<ProxyMail>()->getMsgProp(chosen_.id);
  if (answer == LetterBox::kDelete) Delete(chosen_);
}

// Gifts would go with the letter.
void Mail::Delete(const MailRow& letter) {
  const auto send = [this, id = letter.given] {
    GetProxy<ProxyMail>()->getSystemMsg(Value::List({id}));
  };
  if (!letter.hasGifts()) return send();
  const auto answer = [send](const core::MsgAnswer& given) {
    if (given.button == 0) send();
  };
  AddMsg({.info = base::ReplaceFirst(game.configuration.text("mail", "deleteGifts"), "@gifts@",
                                     letter.gifts),
          .btns = {{"删除", "取消"}},
          .callBackFun = opening.Guard(answer)});
}

void Mail::OpenConversation(const Value& texts) {
  CloseDialogs();
  talk_ = MakeRef<UserChatMsgBox>(maker_, chosen_.userName, UserChatMsgBox::MessagesOf(texts),
                                  base::Callback<bool>{this, &Mail::OnTalkAnswer});
  talk_->Open();
}

void Mail::OnTalkAnswer(bool replies) {
  CloseDialogs();
  if (replies) Write(chosen_.id, chosen_.userName, "");
}

// What doesn't arrive comes back.
void Mail::Write(const std::string& uid, const std::string& name, const std::string& text) {
  const auto send = [=, this](const std::string& written) {
    const auto again = [=, this] { Write(uid, name, written); };
    GetProxy<ProxyMail>()->sendMsgToUser(uid, written, "", opening.Guard(again));
  };
  CloseDialogs();
  writing_ = MakeRef<SendEmail>(maker_, name, text, base::Callback<const std::string&>{this, send});
  Add(writing_);
}

}  // namespace social
