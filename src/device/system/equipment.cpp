/*
 * Measures the screen at the start, shows the logo meanwhile, and answers what the device can do.
 * Init listens for resizes and starts a wait; when the size has settled, Measure fixes the
 * surface, stores the metrics and calls back once. The performance tier, set in Init, steers the
 * picture format and the video mode, and decides with screen and model whether the device is
 * supported.
 */
#include "device/system/equipment.h"

#include <algorithm>
#include <stdexcept>
#include <thread>

#include "base/codec/json.h"
#include "base/events/guarded.h"
#include "base/numbers/rounding.h"
#include "platform/draw2d/gpu/context.h"

namespace device {
namespace {

constexpr double kSettleMs = 1000;
// Both the limit and the value assumed when the free memory is unknown, so an unknown amount
// passes.
constexpr int kLeastMemory = 128;  // MB
constexpr Size kSmallestScreen{800, 480};
constexpr double kToleranceMm = 5, kInchMm = 25.4;
constexpr const char* kLogo = "CBmd_logo";
constexpr const char* kStartSounds[] = {"CSou_s0", "CSou_s1", "CSou_s2",
                                        "CSou_s3", "CSou_s4", "CSou_s5"};

}  // namespace

Equipment::Equipment(platform::app::Application& app, DeviceManager& layers,
                     const platform::native::Extensions& extensions, orupubfun& services,
                     DeviceInformation& information, DeviceId& id, net::Cookie& cookie,
                     base::Random& random)
    : app_(app),
      facts_(app.device.facts),
      layers_(layers),
      extensions_(extensions),
      services_(services),
      information_(information),
      id_(id),
      cookie_(cookie),
      random_(random) {}

// Throws without a callback, before anything is changed. The first wait starts here, so the
// measuring happens even if no resize ever comes.
void Equipment::Init(base::Callback<> callback, Size sizeBuild, Size sizeMax) {
  if (!callback) {
    throw std::logic_error(
        "Equipment InitView miss _stage||callBackFun||domain||sizeBuild||sizeMax or type error.");
  }
  measured_ = std::move(callback);
  sizeBuild_ = sizeBuild;
  sizeMax_ = sizeMax;
  SetPerformance();
  resizes_ = app_.surface.Listen("resize", {this, [this](base::Event&) { MeasureSoon(); }});
  MeasureSoon();
}

// Each resize lays the logo out at once but starts the wait again: with resizes at 0 and 400 ms,
// Measure runs at 1400 ms.
void Equipment::MeasureSoon() {
  ShowLogo(LayOut());
  measuring_.Cancel();
  measuring_ = app_.time.timers.After(kSettleMs, {this, &Equipment::Measure});
}

ScreenMetrics Equipment::LayOut() {
  const ScreenMetrics metrics = ScreenMetrics::Of(app_.surface.size(), sizeBuild_, sizeMax_);
  app_.surface.SetGameScale(metrics.gameScale.width, metrics.gameScale.height);
  return metrics;
}

// The logo is made once and its sound plays only then; later calls just fit it to the new size.
// Without a picture nothing is kept, so the next call tries again.
void Equipment::ShowLogo(const ScreenMetrics& metrics) {
  if (!logo_) {
    const auto picture = makeSymbol ? makeSymbol(kLogo) : nullptr;
    if (!picture) return;
    logo_ = base::MakeRef<StartLogo>(app_.time.frames, layers_.ctn, picture);
    if (playSound) playSound(kStartSounds[random_.below(std::size(kStartSounds))]);
  }
  logo_->Show(metrics.gameSize);
}

// Listening ends first, so that no later resize starts another measuring. The metrics are stored
// before the callback, which may read them, and measured_ is emptied so that it runs once.
void Equipment::Measure() {
  resizes_.Cancel();
  app_.surface.Fix();
  metrics_ = LayOut();
  base::Guarded("screen measured", std::exchange(measured_, {}));
}

// The callback runs at once when no logo was ever made.
void Equipment::ReleaseLogo(base::Callback<> callback, double ms) {
  if (logo_) return logo_->Release(std::move(callback), ms);
  base::Guarded("logo", callback);
}

std::string Equipment::stelvoMode() const {
  return performance_ == DEVICE_HIGH ? "standardConstrained" : "baseline";
}

std::string Equipment::GetPngFormat() const {
  return performance_ == DEVICE_HIGH ? "bgra" : "bgraPacked4444";
}

// On Android the mean of both axes is asked for and kept. While it is 0 each call asks again, and
// the general facts answer instead.
double Equipment::dpi() {
  if (metricsDpi_ == 0 && facts_.android()) {
    const auto extension = extensions_.Find("com.oru.android.acion.CallAndroidAction");
    const base::Value metrics =
        platform::native::TryCall(extension, "androidDisplayMetricsParam").value_or(nullptr);
    metricsDpi_ = base::Cut((metrics["xdpi"].toNumber() + metrics["ydpi"].toNumber()) / 2);
  }
  return metricsDpi_ > 0 ? metricsDpi_ : facts_.dpi;
}

// At 254 dpi, 5 mm make 50 dots.
int Equipment::toleranceDots() { return base::Cut(dpi() / kInchMm * kToleranceMm); }

// Kept once it is known; an empty answer is asked for again at the next call.
const std::string& Equipment::maccode() {
  if (maccode_.empty()) {
    maccode_ = id_.Get(
        facts_.ios() ? information_.getDeviceInformation()[DeviceInformation::MACAdress].textOr("")
                     : facts_.hardwareAddress);
  }
  return maccode_;
}

// A tier saved on this device wins over the measured one.
void Equipment::SetPerformance() {
  const auto chosen = cookie_.baseCookie()["performance"].number();
  performance_ = chosen ? base::Cut(*chosen) : GetDevicePerformance();
}

void Equipment::SetPerformance(int tier) {
  performance_ = tier;
  cookie_.baseCookie().Set("performance", tier);
  cookie_.FlushCookie();
}

int Equipment::GetDevicePerformance() {
  if (facts_.ios()) {
    const base::Value device = information_.getDeviceInformation();
    return TierOfIos(device[DeviceInformation::platformName].textOr(""));
  }
  if (!facts_.android()) {
    namespace gpu = platform::draw2d::gpu;
    // Without a context the drawing is not examined, and the desktop counts as not drawing on the
    // processor.
    const bool isSeen = gpu::context() != 0;
    return TierOfDesktop(isSeen && gpu::DrawsOnProcessor(), std::thread::hardware_concurrency());
  }
  const base::Value memory = GetSystemMemory();
  return memory.isNothing() ? DEVICE_NOMAL : TierOfAndroid(memory["totalMemory"].numberOr(0));
}

base::Value Equipment::GetSystemMemory() { return base::ParseJson(services_.getSystemMemory()); }

// Also 0 on other systems, so 0 does not prove that memory is short; IsMemoryOk treats those as
// fine.
int Equipment::GetAvailMemory() {
  return facts_.android() ? GetSystemMemory()["availMemory"].toInt() : 0;
}

bool Equipment::IsMemoryOk() {
  if (!facts_.android()) return true;
  return GetSystemMemory()["availMemory"].numberOr(kLeastMemory) >= kLeastMemory;
}

base::Value Equipment::GetPhoneStatus() {
  if (!facts_.phone()) return nullptr;
  base::Value status = nullptr;
  // The status stays null when the service or the parsing fails.
  base::Guarded("phone status", [&] { status = base::ParseJson(services_.getPhoneStatus()); });
  status.Remove("Line1Number");  // nobody's business
  return status;
}

// The list names the models to refuse, and an unknown model passes. A screen is refused only when
// both sides are too small: 799 by 479 fails, 700 by 900 passes. Before Measure has run, the
// surface's present size is used.
bool Equipment::IsSupport(const std::vector<std::string>& models) {
  if (performance_ == DEVICE_NONSUPPORT) return false;
  const Size real = metrics_ ? metrics_->realSize : app_.surface.size();
  if (real.width < kSmallestScreen.width && real.height < kSmallestScreen.height) return false;
  if (models.empty()) return true;
  const std::string model = GetPhoneStatus()["MODEL"].textOr("");
  return model.empty() || std::find(models.begin(), models.end(), model) == models.end();
}

}  // namespace device
