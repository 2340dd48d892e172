// cstate.h
// The record of a screen state: with what its screen opens. The framework keeps one for each state
// that has any, for the whole run. Who opens the screen clears it, writes what matters and changes
// the state; the screen reads it in `init` and `refresh`. Data may write the fields by name.
//
//   StateRole& role = GetStateItem<StateRole>();
//   role.clearStyle();
//   role.roleId = "role1";
//   SetState(STATE_ROLE);
#pragma once

#include "base/properties/properties.h"

namespace core {

class CState : public base::Host {
 public:
  explicit CState(int state) : state_(state) {}

  int state() const { return state_; }
  // The step of the tutorial that points at this screen; null when there is none. It stays through
  // all that follows, and is never copied.
  base::Value guideCfg = nullptr;

  virtual void setStyle(const CState& /*other*/) {}  // takes the fields of another one of its class
  virtual void clearStyle() {}                       // back to the defaults
  virtual base::Ref<CState> clone() const { return base::MakeRef<CState>(state_); }

  const base::PropertyTable& properties() const override { return Properties(); }
  static const base::PropertyTable& Properties();

 private:
  int state_;
};

}  // namespace core
