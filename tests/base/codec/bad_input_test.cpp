// Every decoder against truncated, changed and oversized input: an error or none, never a crash.

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "base/codec/xml.h"
#include "base/codec/zip.h"

namespace base {
namespace {

// Deflate works in place: the bytes that held the text hold the packed form afterwards.
std::string Packed(std::string_view method) {
  Bytes bytes(std::string_view("some text, some text, some text and an end"));
  Deflate(bytes, method);
  return std::string(bytes.view());
}

std::string ZipFile() {
  // One entry that shrinks a great deal and one of a single byte.
  const ZipEntry entries[] = {{"a.txt", MakeRef<Bytes>(std::string(500, 'a'))},
                              {"b", MakeRef<Bytes>(std::string_view("b"))}};
  return std::string(WriteZip(entries)->view());
}

// Opening is not enough, since an entry may be damaged while the list of names is in order. So
// each entry is read, and one failure counts for the whole file.
bool ReadsZip(std::string_view text) {
  const Ref<Zip> zip = Zip::Open(MakeRef<Bytes>(text));
  if (!zip) return false;
  for (std::size_t i = 0; i < zip->names().size(); ++i) {
    if (!zip->Read(i)) return false;
  }
  return true;
}

// The method is a template parameter because the table below holds plain function pointers, which
// can't carry a value with them.
template <char Method>
bool Inflates(std::string_view text) {
  Bytes bytes(text);
  // The limit of 10'000 bytes keeps a changed input from unpacking to something huge.
  return Inflate(bytes, Method == 'z' ? "zlib" : Method == 'd' ? "deflate" : "lzma", 10'000);
}

// Has to stand above kDecoders, whose samples are made from it when the program starts: within a
// file such objects are set up from top to bottom.
const std::string kJson = R"({"a":[1.5,true,null,"\u4e2d\n"],"b":{"c":-2e3}})";

const struct {
  std::string_view name;
  std::string sample;
  // Lambdas without captures turn into such a pointer by themselves.
  bool (*reads)(std::string_view);
} kDecoders[] = {
    {"JSON", kJson, [](std::string_view text) { return !ParseJson(text).isNull(); }},
    {"object form", std::string(WriteObject(ParseJson(kJson))->view()),
     [](std::string_view text) { return !ReadObject(Bytes(text)).isNone(); }},
    {"XML", "<?xml version='1.0'?><a b='c'>text<d/><![CDATA[x]]></a>",
     [](std::string_view text) { return ParseXml(text).has_value(); }},
    {"zip", ZipFile(), ReadsZip},
    {"zlib", Packed("zlib"), Inflates<'z'>},
    {"deflate", Packed("deflate"), Inflates<'d'>},
    {"lzma", Packed("lzma"), Inflates<'l'>},
};

TEST(BadInput, TruncatedIsAnErrorAndChangedNeverHurts) {
  for (const auto& decoder : kDecoders) {
    // The whole sample must be readable, or the failures below would prove nothing.
    EXPECT_TRUE(decoder.reads(decoder.sample)) << decoder.name;
    // Each sample is closed by its last bytes, so every shorter piece, the empty one included, has
    // to be refused.
    for (std::size_t size = 0; size < decoder.sample.size(); ++size) {
      EXPECT_FALSE(decoder.reads(decoder.sample.substr(0, size))) << decoder.name << " " << size;
    }
    for (std::size_t i = 0; i < decoder.sample.size(); ++i) {
      // Flips the lowest bit, the highest, or all of them: 'a', 0x61, becomes 0x60, 0xE1 or 0x9E.
      for (const int change : {0x01, 0x80, 0xFF}) {
        std::string changed = decoder.sample;
        changed[i] = static_cast<char>(changed[i] ^ change);
        // The result is not looked at, for a changed letter inside a text may well leave valid
        // input. What counts is that the call returns.
        decoder.reads(changed);
        DecodeBase64(changed);
      }
    }
  }
}

TEST(BadInput, SizesAreBounded) {
  // The quotes and 64 MiB of text between them go just over 64 MiB; the XML below does the same
  // with 16 MiB.
  EXPECT_TRUE(ParseJson("\"" + std::string(64 << 20, 'a') + "\"").isNull());
  EXPECT_FALSE(ParseXml("<a>" + std::string(16 << 20, ' ') + "</a>"));
  std::string deep;
  // Properly closed, so only the depth of 100'000 can be the reason for refusing it.
  for (int i = 0; i < 100'000; ++i) deep += "<a>";
  for (int i = 0; i < 100'000; ++i) deep += "</a>";
  EXPECT_FALSE(ParseXml(deep));
  EXPECT_TRUE(ReadObject(Bytes(std::string(100'000, '\x09'))).isNone());

  // Little text that would make much more in memory.
  std::string lists = "[", tags = "<a>";
  // Three characters for each list, about 18 MB of text, but six million values once read.
  for (int i = 0; i < 6'000'000; ++i) lists += "[],";
  for (int i = 0; i < 600'000; ++i) tags += "<a/>";
  EXPECT_TRUE(ParseJson(lists + "0]").isNull());
  EXPECT_FALSE(ParseXml(tags + "</a>"));
  const Value nulls = Value::ListOf(std::vector<Value>(6'000'000, nullptr));
  EXPECT_TRUE(ReadObject(*WriteObject(nulls)).isNone());

  // 100 MiB of one byte pack into very little. Inflate gets no limit here, so its own has to stop
  // it.
  Bytes bomb(std::string(100 << 20, '\0'));
  ASSERT_TRUE(Deflate(bomb));
  EXPECT_FALSE(Inflate(bomb));

  // One list inside another many times over: small as bytes, endless as text.
  Value value = Value::List({"text"});
  // Each round holds the last value twice, so the text would contain "text" 2 to the power of 200
  // times. In memory, both places share one list.
  for (int i = 0; i < 200; ++i) value = Value::List({value, value});
  EXPECT_FALSE(WriteJson(value));
  // toText has to give back something, so it is bounded, where WriteJson gives nothing.
  EXPECT_LT(value.toText().size(), 100u << 20);
  // The object form can refer to a list it has already written, so it grows by a few bytes a
  // round.
  EXPECT_LT(WriteObject(value)->size(), 2000u);
}

}  // namespace
}  // namespace base
