/*
 * Reads a model from bytes, at once or on a worker. DecodeModel first undoes the scrambling if the
 * mark is there, then ReadPlain picks a reader by the first bytes. ReadModel does the same on a
 * worker and turns exceptions into the error text of the answer. Reads under way stand in one row,
 * in the order of their start, and a finished one waits until those before it on the same workers
 * are done. The row has no lock, so reads must be made, answered and destroyed on one thread.
 */
#include <algorithm>

#include "base/events/guarded.h"
#include "base/text/bytes.h"
#include "platform/draw3d/model/ad3.h"
#include "platform/draw3d/model/formats/formats.h"
#include "platform/draw3d/model/model.h"
#include "platform/draw3d/model/scrambled.h"

namespace platform::draw3d {
namespace {

// Known by their first bytes.
constexpr struct {
  std::string_view start;
  Model (*read)(std::span<const std::uint8_t> bytes);
} kFormats[] = {{"AD3", ReadAd3}, {"AWD", ReadAwd}, {"MM", Read3ds}, {"MD5Version", ReadMd5Mesh}};

Model ReadPlain(std::span<const std::uint8_t> bytes) {
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  // No start is the beginning of another, so the order of the table doesn't matter.
  for (const auto& format : kFormats) {
    if (text.starts_with(format.start)) return format.read(bytes);
  }
  throw base::DataError("不支持的模型格式，现在只支持3ds,md5,awd.");
}

// When decoding throws, the model stays empty, for it is assigned only after DecodeModel has
// returned.
ModelAnswer Decode(std::span<const std::uint8_t> bytes) {
  ModelAnswer answer;
  try {
    answer.model = DecodeModel(bytes);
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
  // The row holds bare pointers, so a read must be out of it before it dies. Leaving twice does no
  // harm.
  ~ModelRead() override { Leave(); }

  // The worker's side writes this, the main thread reads it afterwards.
  ModelAnswer decoded;

  // May answer several reads or none. If A was started before B and B is ready first, B's call
  // stops at A; A's call then answers A and B.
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
      // Searched anew each round, since an answer may start or destroy reads and so change the
      // row.
      const auto first = std::find_if(Row().begin(), Row().end(), ours);
      if (first == Row().end() || !(*first)->ready_) return;
      // Keeps the read alive through its own answer, as the row doesn't own it.
      const Ref<ModelRead> read(*first);
      // Out of the row before the answer runs, so that a nested call can't answer it again.
      read->Leave();
      if (!read->active()) continue;
      read->Finish();
      base::Guarded("model", [&] { read->answer_(read->decoded); });
    }
  }

  // Only compared, to tell the reads of different workers apart.
  const base::Workers* workers_;
  base::Callback<const ModelAnswer&> answer_;
  bool ready_ = false;
};

}  // namespace

std::vector<Ref<Clip>> Model::AllClips() const {
  std::vector<Ref<Clip>> all = clips;
  for (const ModelPart& part : parts) all.insert(all.end(), part.clips.begin(), part.clips.end());
  return all;
}

Model DecodeModel(std::span<const std::uint8_t> bytes) {
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  // The restored bytes live only until ReadPlain returns, so a reader must not keep views into
  // them.
  if (text.starts_with(scrambled::kMark)) return ReadPlain(scrambled::Restore(bytes));
  return ReadPlain(bytes);
}

base::Handle<> ReadModel(base::Time& time, Ref<base::Bytes> bytes,
                         base::Callback<const ModelAnswer&> answer) {
  auto read = base::MakeRef<ModelRead>(time.workers, std::move(answer));
  // The worker gets a bare pointer; the Ref sits in the second function, which runs once `decoded`
  // is written.
  time.workers.Run([bytes, target = read.get()] { target->decoded = Decode(bytes->span()); },
                   [read] { read->Ready(); });
  return base::Handle<>(read);
}

}  // namespace platform::draw3d
