#include <algorithm>

#include "base/events/guarded.h"
#include "base/text/bytes.h"
#include "platform/draw3d/model/ad3.h"
#include "platform/draw3d/model/model.h"

namespace platform::draw3d {
namespace {

// Known by their first bytes; nothing that the game ships uses them yet.
std::string_view OtherFormat(std::span<const std::uint8_t> bytes) {
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  if (text.starts_with("MD5Version")) return "MD5";
  if (text.starts_with("AWD")) return "AWD2";
  if (text.starts_with("MM")) return "3DS";
  return "";
}

Model ReadAny(std::span<const std::uint8_t> bytes) {
  if (IsAd3(bytes)) return ReadAd3(bytes);
  const std::string_view other = OtherFormat(bytes);
  if (other.empty()) throw base::DataError("unknown model format");
  throw base::DataError("format not supported yet: " + std::string(other));
}

ModelAnswer Decode(std::span<const std::uint8_t> bytes) {
  ModelAnswer answer;
  try {
    answer.model = ReadAny(bytes);
  } catch (const std::exception& error) {
    answer.error = error.what();
  }
  return answer;
}

// One read under way. Those that were started earlier on the same workers answer first.
class ModelRead : public base::Task {
 public:
  ModelRead(const base::Workers& workers, base::Callback<const ModelAnswer&> answer)
      : workers_(&workers), answer_(std::move(answer)) {
    Row().push_back(this);
  }
  ~ModelRead() override { Leave(); }

  // The worker's side writes this, the main thread reads it afterwards.
  ModelAnswer decoded;

  void Ready() {
    ready_ = true;
    AnswerInOrder(workers_);
  }

 private:
  static std::vector<ModelRead*>& Row() {
    static std::vector<ModelRead*> row;
    return row;
  }
  void Leave() { std::erase(Row(), this); }
  // It keeps its place in the row, so that nobody is answered from inside a cancel.
  void OnCancel() override { answer_ = nullptr; }

  static void AnswerInOrder(const base::Workers* workers) {
    const auto ours = [&](ModelRead* read) { return read->workers_ == workers; };
    while (true) {
      const auto first = std::find_if(Row().begin(), Row().end(), ours);
      if (first == Row().end() || !(*first)->ready_) return;
      const Ref<ModelRead> read(*first);
      read->Leave();
      if (!read->active()) continue;
      read->Finish();
      base::Guarded("model", [&] { read->answer_(read->decoded); });
    }
  }

  const base::Workers* workers_;
  base::Callback<const ModelAnswer&> answer_;
  bool ready_ = false;
};

}  // namespace

base::Handle<> ReadModel(base::Time& time, Ref<base::Bytes> bytes,
                         base::Callback<const ModelAnswer&> answer) {
  auto read = base::MakeRef<ModelRead>(time.workers, std::move(answer));
  time.workers.Run([bytes, target = read.get()] { target->decoded = Decode(bytes->span()); },
                   [read] { read->Ready(); });
  return base::Handle<>(read);
}

}  // namespace platform::draw3d
