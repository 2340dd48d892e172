// account_form.h
// What a player signs in or registers with.
#pragma once

#include <string>

#include "base/events/callback.h"

namespace shell {

struct AccountForm {
  std::string account = {}, password = {};
  std::string again = {};         // the password once more, when it is a new one
  std::string uid = {};           // of a guest who has played here
  bool savePassword = true;       // for the next quick start
  bool anew = false;              // what he had is lost, and he has agreed to begin anew
  base::Callback<> refused = {};  // he has read why the server does not let him in
};

// What is wrong with it, as the key of a text in the section "useraccount"; "": nothing.
std::string TroubleWithLogin(const AccountForm& form);
std::string TroubleWithRegistration(const AccountForm& form);

}  // namespace shell
