#include "ui/descriptions/sl_ui_maker_const_info.h"

#include "core/ground.h"
#include "device/device.h"
#include "device/system/equipment.h"
#include "net/loads/cnet.h"

namespace ui {

std::string SLUIMakerConstInfo::serverPrefix() const { return ground_.net.domainUrl(); }

std::string SLUIMakerConstInfo::GetFullNetURL(const std::string& url) const {
  if (url.starts_with("http://") || url.starts_with("https://")) return url;
  return serverPrefix() + url.substr(url.starts_with("/") ? 1 : 0);
}

const std::string& SLUIMakerConstInfo::PLATFORM_CURRENT() const {
  return ground_.device.equipment.platForm();
}

bool SLUIMakerConstInfo::switch_tween() const {
  return ground_.device.equipment.performance() > device::DEVICE_LOW &&
         ground_.cookie.baseCookie()["opState"].boolOr(true);
}

}  // namespace ui
