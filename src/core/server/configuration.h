// configuration.h
// The tables that tell one build from another, read at the start: texts, version and channel. The
// start fills them by their names, `SetProperty("verConData", table)`.
#pragma once

#include <string>

#include "base/properties/properties.h"

namespace core {

class Configuration : public base::Host {
 public:
  // Section -> key -> text. Some channels show other texts than those of the table that is set
  // here; one written to `lanConData` stays as it is.
  const base::Value& lanCon() const { return lanConData; }
  void SetLanCon(const base::Value& table);
  // `usual`: the program's own, where the table has none.
  std::string text(std::string_view section, std::string_view key,
                   std::string_view usual = "") const {
    return lanConData[section][key].textOr(usual);
  }

  base::Value lanConData;
  base::Value verConData;            // version and channel
  base::Value platFormCon;           // of the channel's sign-in and payment
  base::Value platformOperatorsCon;  // by `source`

  // Empty until `verConData` is there.
  std::string source() const { return verConData["VersionsID"].textOr(""); }
  std::string platform() const { return verConData["Platform"].textOr(""); }
  std::string platformOperators() const { return verConData["PlatformOperators"].textOr(""); }
  std::string languageVer() const { return verConData["LanguageVar"].textOr(""); }

  static const base::PropertyTable& Properties();
  const base::PropertyTable& properties() const override { return Properties(); }
};

}  // namespace core
