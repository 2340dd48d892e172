// What comes in over the chat's connection: 10,000 messages, in pieces of any size.
#include <benchmark/benchmark.h>

#include "protocol/frames.h"
#include "social/chat/stream_words.h"

namespace {

constexpr int kMessages = 10'000;

std::string Messages() {
  base::Bytes all, frame;
  const auto payload = base::MakeRef<base::Bytes>();
  for (const char* text :
       {"1024", "糖葫芦", R"({"type":"text","msg":"周五踢馆，谁都别迟到 /qt/qt"})"}) {
    protocol::WriteText(*payload, text);
  }
  for (int i = 0; i < kMessages; ++i) {
    protocol::BuildFrame(frame, {.code = 12, .payload = payload});
    all.Write(frame.view());
  }
  return std::string(all.view());
}

void ReceivedInPieces(benchmark::State& state) {
  const std::string all = Messages();
  const std::size_t piece = state.range(0) ? state.range(0) : all.size();
  for (auto _ : state) {
    protocol::FrameCutter cutter;
    int events = 0;
    for (std::size_t at = 0; at < all.size(); at += piece) {
      cutter.Room().Write(std::string_view(all).substr(at, piece));
      while (const auto frame = cutter.Next()) events += social::ReadEvent(*frame) != nullptr;
    }
    if (events != kMessages) state.SkipWithError("messages are missing");
  }
  state.SetBytesProcessed(std::int64_t(state.iterations() * all.size()));
}
BENCHMARK(ReceivedInPieces)->Arg(1)->Arg(100)->Arg(16'384)->Arg(0)->Unit(benchmark::kMillisecond);

}  // namespace
