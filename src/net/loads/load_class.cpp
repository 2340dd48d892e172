#include "net/loads/load_class.h"

#include <algorithm>

#include "base/events/guarded.h"
#include "platform/draw2d/texture/picture.h"

namespace net {

using base::Bytes;
using base::Ref;
using base::Value;

namespace {

constexpr double URLLOADER_RATE = 0.9;  // of a picture's progress; the rest is decoding
constexpr std::size_t CONCURRENCY_NUM = 30;

bool IsPicture(LoadKind kind) { return kind != LoadKind::UrlLoader; }

// The bytes may be kept, and taken from there.
bool IsBuffered(LoadKind kind) { return kind == LoadKind::UrlLoader || kind == LoadKind::Loader; }

bool AreEqual(const LoadEntry& one, const LoadEntry& other) {
  return one.loadType == other.loadType && one.resName == other.resName &&
         one.loadInfo.same(other.loadInfo);
}

}  // namespace

// One load, with all who asked for it.
class LoadClass::BaseUnit : public base::Counted {
 public:
  struct Caller {
    OnComplete onComplete;
    OnError onError;
    OnProgress onProgress;
  };

  explicit BaseUnit(const LoadEntry& entry) : entry(entry) {}

  std::string url() const { return std::string(entry.loadInfo.text()); }

  // Also to those who join while others are told.
  template <class Tell>
  void TellAll(Tell tell) {
    for (std::size_t i = 0; i < callers.size(); ++i) {
      const Caller caller = callers[i];
      base::Guarded("answer of a load", [&] { tell(caller); });
    }
  }

  const LoadEntry entry;
  std::vector<Caller> callers;
  base::Handle<> work;  // the transfer, then the decoding
};

// A list under way. The units that serve it keep it alive.
class LoadClass::LoadList : public base::Counted {
 public:
  LoadList(LoadClass& loads, std::vector<LoadEntry> paramList, std::size_t concurrencyNum,
           OnList comFun, OnProgress proFun)
      : loads_(loads),
        paramList_(std::move(paramList)),
        rates_(paramList_.size()),
        concurrencyNum_(concurrencyNum),
        comFun_(std::move(comFun)),
        proFun_(std::move(proFun)) {}

  // Starts what the window lets in; the next window opens when this one is loaded whole.
  void GoOn() {
    if (std::exchange(starting_, true)) return;  // an answer inside the starting call
    while (next_ < paramList_.size()) {
      if (next_ == windowEnd_ && !isLoaded(windowEnd_)) break;
      if (next_ == windowEnd_) windowEnd_ += concurrencyNum_;
      const std::size_t entry = next_++;
      if (rates_[entry] < kLoaded) Load(paramList_[entry]);
    }
    starting_ = false;
    if (isLoaded(paramList_.size())) Complete();
  }

 private:
  static constexpr double kLoaded = 2;  // above every rate

  void Load(const LoadEntry& entry) {
    const Ref<LoadList> self(this);
    loads_.Load(
        entry, [self, entry](const Value& data) { self->OnResult(entry, data, nullptr); },
        [self, entry](const std::string& text) { self->OnResult(entry, {}, &text); },
        [self, entry](double rate) { self->OnRate(entry, rate); });
  }

  void OnResult(const LoadEntry& loaded, const Value& data, const std::string* error) {
    if (completed_) return;  // an equal entry has brought the result
    for (std::size_t i = 0; i < paramList_.size(); ++i) {
      if (!AreEqual(paramList_[i], loaded)) continue;
      paramList_[i].data = data;
      paramList_[i].error = error != nullptr;
      paramList_[i].errorInfo = error ? *error : "";
      rates_[i] = kLoaded;
    }
    TellProgress();
    GoOn();
  }

  void OnRate(const LoadEntry& loading, double rate) {
    for (std::size_t i = 0; i < paramList_.size(); ++i) {
      if (rates_[i] < kLoaded && AreEqual(paramList_[i], loading)) rates_[i] = rate;
    }
    TellProgress();
  }

  void TellProgress() {
    double sum = 0;
    for (const double rate : rates_) sum += std::min(rate, 1.0);
    base::Guarded("progress of a list", [&] { proFun_(sum / static_cast<double>(rates_.size())); });
  }

  bool isLoaded(std::size_t count) const {
    return std::all_of(rates_.begin(), rates_.begin() + static_cast<std::ptrdiff_t>(count),
                       [](double rate) { return rate == kLoaded; });
  }

  void Complete() {
    if (!std::exchange(completed_, true)) comFun_(paramList_);
  }

  LoadClass& loads_;
  std::vector<LoadEntry> paramList_;
  std::vector<double> rates_;  // of each entry
  const std::size_t concurrencyNum_;
  std::size_t next_ = 0;
  std::size_t windowEnd_ = 0;
  bool starting_ = false;
  bool completed_ = false;
  const OnList comFun_;
  const OnProgress proFun_;
};

LoadClass::LoadClass(base::Time& time, platform::net::Http& http) : time_(time), http_(http) {}

LoadClass::~LoadClass() {
  for (const auto& unit : units_) unit->work.Cancel();
}

LoadEntry LoadClass::createUrlLoader(std::string url, std::string resName, bool needBuff) {
  return {LoadKind::UrlLoader, url, std::move(resName), needBuff};
}
LoadEntry LoadClass::createLoader(std::string url, std::string resName, bool needBuff) {
  return {LoadKind::Loader, url, std::move(resName), needBuff};
}
LoadEntry LoadClass::createLoaderLimit(std::string url, std::string resName) {
  return {LoadKind::LoaderLimit, url, std::move(resName)};
}
LoadEntry LoadClass::createLoadBytes(Ref<Bytes> bytes, std::string resName) {
  return {LoadKind::LoaderLoadBytes, bytes, std::move(resName)};
}

void LoadClass::LoadResourceList(std::vector<LoadEntry> paramList, OnList onComplete,
                                 OnProgress onProgress) {
  base::MakeRef<LoadList>(*this, std::move(paramList), 1, std::move(onComplete),
                          std::move(onProgress))
      ->GoOn();
}

void LoadClass::LoadBatchList(std::vector<LoadEntry> paramList, OnList onComplete,
                              OnProgress onProgress) {
  base::MakeRef<LoadList>(*this, std::move(paramList), CONCURRENCY_NUM, std::move(onComplete),
                          std::move(onProgress))
      ->GoOn();
}

void LoadClass::Load(const LoadEntry& entry, OnComplete onComplete, OnError onError,
                     OnProgress onProgress) {
  const auto equal = std::find_if(units_.begin(), units_.end(),
                                  [&](const auto& unit) { return AreEqual(unit->entry, entry); });
  const Ref<BaseUnit> unit = equal != units_.end() ? *equal : base::MakeRef<BaseUnit>(entry);
  unit->callers.push_back({std::move(onComplete), std::move(onError), std::move(onProgress)});
  if (equal != units_.end()) return;
  units_.push_back(unit);
  Start(*unit);
}

void LoadClass::Start(BaseUnit& unit) {
  if (const auto bytes = unit.entry.loadInfo.bytes()) return Take(unit, bytes);
  const auto kept = IsBuffered(unit.entry.loadType) ? getBuffer(unit.url()) : nullptr;
  kept ? Take(unit, kept) : Fetch(unit);
}

void LoadClass::Fetch(BaseUnit& unit) {
  const double share = IsPicture(unit.entry.loadType) ? URLLOADER_RATE : 1;
  unit.work = http_.Fetch(
      {.address = unit.url(), .leastSpeed = platform::net::kLeastDownload},
      [this, &unit](const platform::net::Response& response) {
        if (!response.ok) return Fail(unit, response.error);
        if (unit.entry.needBuff) buffer_[unit.url()] = response.bytes;
        Take(unit, response.bytes);
      },
      [&unit, share](std::int64_t received, std::int64_t total) {
        const double rate = total > 0 ? share * double(received) / double(total) : 0;
        unit.TellAll([&](const auto& caller) { caller.onProgress(rate); });
      });
}

void LoadClass::Take(BaseUnit& unit, const Ref<Bytes>& bytes) {
  if (!IsPicture(unit.entry.loadType)) return Complete(unit, bytes);
  unit.work = platform::draw2d::DecodePicture(
      time_.workers, bytes, [this, &unit](const platform::draw2d::Picture& picture) {
        if (!picture.bitmap) return Fail(unit, picture.error);
        Complete(unit, picture.bitmap);
      });
}

// An equal load that a callback starts joins this one and gets the same.
void LoadClass::Complete(BaseUnit& unit, const Value& data) {
  const Ref<BaseUnit> keep(&unit);
  unit.TellAll([&](const auto& caller) { caller.onComplete(data); });
  Forget(unit);
}

// An equal load that a callback starts is a new try.
void LoadClass::Fail(BaseUnit& unit, const std::string& text) {
  const Ref<BaseUnit> keep(&unit);
  Forget(unit);
  unit.TellAll([&](const auto& caller) { caller.onError(text); });
}

void LoadClass::Forget(BaseUnit& unit) {
  std::erase_if(units_, [&](const auto& running) { return running.get() == &unit; });
}

Ref<Bytes> LoadClass::getBuffer(std::string_view url) const {
  const auto kept = buffer_.find(url);
  return kept == buffer_.end() ? nullptr : kept->second;
}

void LoadClass::clearBuffer(std::string_view url) {
  const auto kept = buffer_.find(url);
  if (kept != buffer_.end()) buffer_.erase(kept);
}

}  // namespace net
