/*
 * Carries out the acts that the server sends as texts of the form "verb|rest". execute() drops
 * repeated acts, and Run() looks up the verb and passes it the rest. Messages sent by "msgex" go
 * through a queue: ShowNext shows one, OnAnswer runs what was chosen and calls ShowNext again.
 * curMsgExObj_ is both the message on show and the sign that the place is taken.
 */
#include "shell/data/cmd_return_act.h"

#include <algorithm>

#include "base/codec/json.h"
#include "base/events/guarded.h"
#include "base/text/text.h"
#include "core/actions/call_registry.h"
#include "core/names.h"
#include "shell/data/proxy_usr_data.h"
#include "ui/panels/sl_control_module.h"

namespace shell {

using base::Value;

// The names are matched letter for letter with what the server sends, so their spelling must stay
// as it is.
const CmdReturnAct::Verb CmdReturnAct::kVerbs[] = {
    {"msg", &CmdReturnAct::ShowMessage},
    {"refobj", &CmdReturnAct::FetchAgain},
    {"delobj", &CmdReturnAct::Delete},
    {"crateUI", &CmdReturnAct::OpenPanel},
    {"refreshUI", &CmdReturnAct::RefreshPanels},
    {"msgex", &CmdReturnAct::QueueMessage},
    {"relogin", &CmdReturnAct::Relogin},
    {"reloginNoTip", &CmdReturnAct::ReloginAtOnce},
};

namespace {

// Buttons and options that have a caption.
std::vector<Value> EntriesOf(const Value& list) {
  std::vector<Value> entries;
  for (const Value& entry : list.items()) {
    if (entry.isRecord() && !entry["name"].textOr("").empty()) entries.push_back(entry);
  }
  return entries;
}
std::vector<std::string> CaptionsOf(const Value& list) {
  std::vector<std::string> captions;
  for (const Value& entry : EntriesOf(list)) captions.push_back(entry["name"].toText());
  return captions;
}

}  // namespace

CmdReturnAct::CmdReturnAct(core::GameManager& game, ui::SLUIMaker& maker)
    : BaseCommand(game), maker_(maker) {
  // Whoever signs out leaves the message on show; the others follow at home.
  const auto key = [](std::string_view module, std::string_view name) {
    return std::string(module) + std::string(name);
  };
  game.notice.addEventListener(
      key(core::ModuleConfige::msgbox, core::ConstMsgBox::cmdMsg),
      {this, [this](core::NoticeEvent& event) {
         // Frees the place without running an act. The messages in waiting_ stay and are shown
         // from the listener below.
         if (event.body["type"].text() == core::ConstMsgBox::cmdReset) curMsgExObj_ = {};
       }});
  game.notice.addEventListener(key(core::ModuleConfige::shell, core::ConstShell::changeState),
                               {this, [this](core::NoticeEvent&) {
                                  if (curState() == core::STATE_HOUSE) ShowNext();
                                }});
}

void CmdReturnAct::execute(core::NoticeEvent& event) {
  Value acts = event.body;
  if (!acts.isList()) return;
  // The entries are copied out before the list is cleared, since the loop walks them afterwards.
  const std::vector<Value> list(acts.items().begin(), acts.items().end());
  acts.Clear();
  for (auto act = list.begin(); act != list.end(); ++act) {
    // Of equal acts the last one runs: A, B, A becomes B, A. A refresh asked for twice is thus
    // done once, after the acts that stood before it.
    const bool again = std::any_of(act + 1, list.end(), [&](const Value& v) { return v.same(*act); });
    if (!again) base::Guarded("act of the server", [&] { Run(act->text()); });
  }
}

void CmdReturnAct::Run(std::string_view act) {
  const std::string_view name = act.substr(0, act.find('|'));
  for (const Verb& verb : kVerbs) {
    if (verb.name == name) {
      // "msg|Hello|Title" passes on "Hello|Title". "relogin" has no bar: its length is 7, so
      // min(8, 7) gives an empty rest, where substr(8) would throw. An unknown verb falls out of
      // the loop and does nothing.
      return (this->*verb.run)(act.substr(std::min(name.size() + 1, act.size())));
    }
  }
}

void CmdReturnAct::ShowMessage(std::string_view text) {
  const auto parts = base::Split(text, "|");
  // The first part is the text and the second, if there is one, the title. Without a text no
  // message is shown.
  if (parts.empty() || parts[0].empty()) return;
  AddMsg({.info = std::string(parts[0]),
          .title = parts.size() > 1 ? std::string(parts[1]) : "",
          .headId = 0,
          .btns = {{"确定"}}});
}

void CmdReturnAct::FetchAgain(std::string_view path) {
  GetProxy<ProxyUsrData>()->WriteData(std::string(path));
}

void CmdReturnAct::Delete(std::string_view path) {
  GetProxy<ProxyUsrData>()->DeleteData(std::string(path));
}

void CmdReturnAct::OpenPanel(std::string_view json) {
  const Value panel = base::ParseJson(json);
  if (panel.isRecord()) maker_.control.LoadConfigCall(panel["moduleName"].textOr(""), panel);
}

void CmdReturnAct::RefreshPanels(std::string_view json) {
  const Value changes = base::ParseJson(json);
  if (changes.isList()) maker_.control.RefreshAction(changes);
}

void CmdReturnAct::Relogin(std::string_view text) {
  // The answer is not looked at: the game restarts whichever button is pressed.
  AddMsg({.info = text.empty() ? game.configuration.text("base", "relogin") : std::string(text),
          .callBackFun = {this, [this](const core::MsgAnswer&) { RestartGame(); }}});
}

void CmdReturnAct::ReloginAtOnce(std::string_view) { RestartGame(); }

void CmdReturnAct::QueueMessage(std::string_view json) {
  const Value message = base::ParseJson(json);
  if (!message.isRecord() || message["info"].textOr("").empty()) return;
  // Put in the queue even when nothing is on show, so that the order of arrival is kept; ShowNext
  // takes it out again at once if the place is free.
  waiting_.push_back(message);
  ShowNext();
}

void CmdReturnAct::ShowNext() {
  // The callers need not check anything: a call while a message is up, or with an empty queue,
  // does nothing.
  if (!curMsgExObj_.isNone() || waiting_.empty()) return;
  curMsgExObj_ = waiting_.front();
  waiting_.pop_front();
  const Value& message = curMsgExObj_;
  AddMsg({.info = message["info"].toText(),
          .title = message["title"].textOr(""),
          .headId = message["heroID"].toInt(),
          .btns = CaptionsOf(message["btns"]),
          .callBackFun = {this, &CmdReturnAct::OnAnswer},
          .options = CaptionsOf(message["options"]),
          .defOption = message["defOption"].toInt(),
          .otherDisplay = message["otherDisplay"]});
}

void CmdReturnAct::OnAnswer(const core::MsgAnswer& answer) {
  // The message stays the current one and the queue stands still, until cmdReset frees the place.
  if (answer.button == -2) return;
  // Taken out before its acts run, so that a message queued by one of them finds the place free.
  // The local copy keeps the entries for the two calls below.
  const Value message = std::exchange(curMsgExObj_, {});
  RunEntry(message["btns"], answer.button);
  RunEntry(message["options"], answer.option);
  ShowNext();
}

void CmdReturnAct::RunEntry(const Value& entries, int chosen) {
  // The index counts the captions that were shown, so the same filter must be used here as in
  // CaptionsOf. With entries A, one without a caption, and C, button 1 means C.
  const auto shown = EntriesOf(entries);
  if (chosen < 0 || chosen >= static_cast<int>(shown.size())) return;
  const Value& act = shown[chosen]["act"];
  if (act["type"].text() != "callFun") return;
  const auto nobody = base::MakeRef<base::Host>();  // such calls name others, never this command
  game.calls.Run(*nobody, act);
}

}  // namespace shell
