/*
 * Holds the configuration tables and lets them be filled by name through the property table. For
 * one source, SetLanCon replaces some texts of the table it receives, so later lookups need not
 * know of the difference.
 */
#include "core/server/configuration.h"

#include "base/properties/properties_builder.h"

namespace core {
namespace {

constexpr std::string_view kOtherTextsFor = "Uc_tvqe_android";
struct OtherText {
  std::string_view section, key, text;
};
constexpr OtherText kOtherTexts[] = {
    {"base", "net_err", "网络连接不给力，稍后再试吧~"},
    {"base", "payErr", "支付异常，请联系客服，错误代码:"},
    {"useraccount", "findPsw", "找回密码请联系客服"},
    {"useraccount", "platformLoginErr", "平台登陆异常，请联系客服，错误代码:"},
    {"useraccount", "platformMissInfo", "无法获取平台账号信息，请联系客服。"},
    {"movie", "cfgNotExist", "影音的配置文件不存在，大王请联系客服"},
    {"movie", "webUrlNotExist", "网络播放地址不存在，大王请联系客服"},
    {"movie", "localUrlNotExist", "本地播放地址不存在，大王请联系客服"},
    {"movie", "localFileNotExist", "本地播放文件不存在，大王请联系客服"},
    {"movie", "movieResource", "影音资源出错，请大王联系客服"},
};

}  // namespace

void Configuration::SetLanCon(const base::Value& table) {
  lanConData = table;
  // The source is read from verConData, so that table must be set before this one; otherwise the
  // source is empty and no text is replaced.
  if (source() != kOtherTextsFor) return;
  for (const OtherText& other : kOtherTexts) {
    // The section shares its container with lanConData, so Set changes the table itself, including
    // the one the caller passed in.
    base::Value section = lanConData[other.section];
    section.Set(other.key, other.text);
  }
}

const base::PropertyTable& Configuration::Properties() {
  // Built at the first call and kept for the whole run, so the returned reference stays valid.
  // Only "lanCon" goes through the setter; "lanConData" is written directly, without the
  // replacement.
  static const base::PropertyTable table =
      base::PropertyTable::Of<Configuration>("Configuration")
          .Value<&Configuration::lanCon, &Configuration::SetLanCon>("lanCon", base::kData)
          .Value<&Configuration::lanConData>("lanConData", base::kData)
          .Value<&Configuration::verConData>("verConData", base::kData)
          .Value<&Configuration::platFormCon>("platFormCon", base::kData)
          .Value<&Configuration::platformOperatorsCon>("platformOperatorsCon", base::kData);
  return table;
}

}  // namespace core
