// proxy_gang.h
// The guild's calls to the server: one row of a table for each, with what it is told, what the player
// reads of the answer, and which part of the own guild is another one after it.
#pragma once

#include "core/patterns/base_proxy.h"
#include "guild/const_gang.h"

namespace guild {

using core::Text;

class ProxyGang : public core::BaseProxy {
 public:
  using BaseProxy::BaseProxy;
  static constexpr core::ProxyName kName{core::ModuleConfige::gang, ConstGang::proxyGang};

  // ---- For who has none.
  void Found(const std::string& name, int picture) {
    Send(ConstGang::cmdTypeCreateGang, {{"name", name}, {"pic", std::to_string(picture)}});
  }
  void AskToJoin(const std::string& guild, const std::string& words) {
    Send(ConstGang::cmdTypeRequestGang, {{"gang_id", guild}, {"joinText", words}});
  }

  // ---- For members.
  void Leave() { Send(ConstGang::cmdTypeExitGang); }
  void Seize() { Send(ConstGang::cmdTypeGangCuanWei); }  // the leader's place

  // ---- For officers.
  void AnswerApplication(const std::string& player, bool isWelcome) {
    Send(ConstGang::cmdTypeProcessingApplication,
         {{"auid", player}, {"dt", isWelcome ? "0" : "1"}});
  }
  void Expel(const std::string& player) { Send(ConstGang::cmdTypeTMember, {{"auid", player}}); }
  // One of the texts in the guild's record, or its emblem.
  void Edit(Text part, Text name, const std::string& value) {
    Send(ConstGang::cmdTypeEditGangInfo,
         {{"gangNode", part}, {"gangChildNode", name}, {"value", value}});
  }
  void GiveWelfare(int level) { Send(ConstGang::cmdTypeGangWelfare, {{"welfareLevel", level}}); }
  // `lost`: it didn't arrive.
  void WriteToAll(const std::string& title, const std::string& text, base::Callback<> lost) {
    Ask(ConstGang::cmdTypeSendGangEmail, base::Value::Record({{"title", title}, {"msg", text}}),
        std::move(lost));
  }

  // ---- For its leader.
  void Appoint(const std::string& player, Text job) {
    Send(ConstGang::cmdTypeAppointElders, {{"uid", player}, {"job", job}});
  }
  void Dissolve() { Send(ConstGang::cmdTypeDissolveGang); }
  void RaiseLevel(int channel) { Send(ConstGang::gangLvlUp, {{"Channel", channel}}); }
  void SettleRank() { Send(ConstGang::gangPWZGift); }
  void TellOfRank(bool isWanted) { Send(ConstGang::gangXY, {{"publicCheck", isWanted ? 1 : 2}}); }

  // As data orders it. Nothing for a type that is none.
  void Ask(Text type, const base::Value& order, base::Callback<> failed = {});

 private:
  struct Wish;
  static const Wish kWishes[];

  void Send(Text type, std::initializer_list<std::pair<std::string_view, base::Value>> order = {}) {
    Ask(type, base::Value::Record(order));
  }
  void OnReply(const Wish& wish, const core::Reply& reply);
  void TellSuccess(const Wish& wish, const core::Reply& reply);
  // {type: 0 when nothing came back, returnData}
  void TellResult(const Wish& wish, int type, const base::Value& result = {});
  // The own guild has changed: its new record, if there is one, and which part of its screen shows it.
  void TellChange(Text view, const base::Value& record);
  std::string text(Text key) const { return game.configuration.text("gang", key); }
};

}  // namespace guild
