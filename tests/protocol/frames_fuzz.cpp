// What comes in over the chat's connection, in pieces of any length.
#include "protocol/frames.h"

#include <algorithm>

#include "protocol/chat.h"
#include "tests/support/fuzz.h"

// Gives one cutter the bytes in pieces and joins the code and payload of each frame, so that two
// ways of cutting compare as strings.
static std::string Cut(std::string_view bytes, std::size_t piece) {
  protocol::FrameCutter cutter;
  std::string frames;
  while (!bytes.empty() && !cutter.tooLong()) {
    const std::string_view next = bytes.substr(0, piece);
    bytes.remove_prefix(next.size());
    cutter.Room().Write(next);
    while (const auto frame = cutter.Next()) {
      frames += std::to_string(frame->code) + ":" + std::string(frame->payload->view());
      // Comes after the payload is copied, because ReadText uses it up.
      while (const auto text = protocol::ReadText(*frame->payload)) {
        protocol::ChatPayload::Read(*text);
      }
    }
  }
  return frames;
}

FUZZ(input) {
  if (input.empty()) return;
  // One to 256, so a piece is never empty.
  const std::size_t piece = static_cast<unsigned char>(input[0]) + 1;
  Cut(input.substr(1), piece);

  // The same frames come of whole ones, however they are cut.
  base::Bytes whole, frame;
  for (std::size_t at = 1; at < input.size(); at += piece) {
    const std::string_view text = input.substr(at, piece);
    // BuildFrame refuses codes from 128 on.
    Require(protocol::BuildFrame(frame, {.code = static_cast<unsigned char>(text[0]) & 127u,
                                         .payload = base::MakeRef<base::Bytes>(text)}));
    whole.Write(frame.view());
  }
  // The second piece size is larger than the whole, so everything arrives at once.
  Require(Cut(whole.view(), piece) == Cut(whole.view(), whole.size() + 1));
}
