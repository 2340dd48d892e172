// A pack from a bad server writes below "res/" or nowhere, and leaves the other files alone.
#include "base/codec/codec.h"
#include "base/codec/object_codec.h"
#include "net/packs/pack_file.h"
#include "tests/support/fuzz.h"
#include "tests/support/temporary.h"

using base::Value;

static std::string Sample() {
  const auto packed = base::MakeRef<base::Bytes>(std::string(300, 'a'));
  base::Deflate(*packed);
  const Value file = Value::Record(
      {{"path", "res/a/"}, {"name", "b.txt"}, {"bytearray", packed}, {"zip", "zlib"}});
  const Value plain = Value::Record(
      {{"path", "/res/"}, {"name", "c"}, {"bytearray", base::MakeRef<base::Bytes>("c")}});
  return std::string(base::WriteObject(Value::List({file, plain}))->view());
}

// Wraps the body as a pack, unpacks it into a folder shared by all runs and checks what appeared
// at its top.
static void Take(std::string_view body) {
  static const Temporary temporary;
  static platform::storage::Folder storage(temporary.path("storage"));
  base::Bytes pack;
  // The length counts its own four bytes, so a body of 10 bytes is announced as 14 and the header
  // always fits the body.
  pack.WriteU32(static_cast<std::uint32_t>(body.size() + 4));
  pack.Write(body);
  for (const char* place : {"", "res/one"}) {
    auto files = net::ReadPack(pack, place);
    if (files) net::WritePack(storage, std::move(*files));
  }
  for (const std::string& name : storage.List()) Require(name == "res/" || name[0] == '.');
  // The folder outlives the run, so files left here would hide what the next input does.
  storage.Remove("res");
}

FUZZ(input) {
  static const std::string sample = Sample();
  Take(input);
  // Raw input seldom decodes as a list of files; a sample with a few changes gets further into the
  // unpacking.
  Take(Patched(sample, input));
}
