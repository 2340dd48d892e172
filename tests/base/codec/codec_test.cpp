#include "base/codec/codec.h"

#include "base/codec/json.h"
#include "base/codec/object_codec.h"
#include "base/codec/xml.h"
#include "base/codec/zip.h"
#include "base/text/safe_path.h"
#include "base/text/text.h"

namespace base {
namespace {

Ref<Bytes> FromText(std::string_view text) { return MakeRef<Bytes>(text); }

TEST(Codec, InflatesWhatItDeflatedWithinTheLimit) {
  std::string text;
  for (int i = 0; i < 20'000; ++i) text += std::to_string(i * i);
  for (const std::string_view method : {"zlib", "deflate", "lzma"}) {
    Bytes bytes(text);
    ASSERT_TRUE(Deflate(bytes, method)) << method;
    EXPECT_LT(bytes.size(), text.size() / 2);
    Bytes longer(bytes.span());
    longer.Write("behind the end");
    EXPECT_TRUE(Inflate(longer, method)) << method;
    EXPECT_EQ(longer.view(), text);

    Bytes untouched(bytes.span());
    EXPECT_FALSE(Inflate(untouched, method, text.size() - 1));
    EXPECT_EQ(untouched.view(), bytes.view());
    EXPECT_TRUE(Inflate(untouched, method, text.size()));
    bytes.vector().resize(bytes.size() / 2);
    EXPECT_FALSE(Inflate(bytes, method)) << "truncated " << method;
    Bytes nothing;
    EXPECT_TRUE(Deflate(nothing, method) && Inflate(nothing, method)) << method;
    EXPECT_EQ(nothing.size(), 0u);
  }
  Bytes bytes(text);
  EXPECT_FALSE(Inflate(bytes, "rar") || Inflate(bytes));
}

TEST(Codec, Digests) {
  EXPECT_EQ(Md5(""), "d41d8cd98f00b204e9800998ecf8427e");
  EXPECT_EQ(Md5("abc"), "900150983cd24fb0d6963f7d28e17f72");
  EXPECT_EQ(Md5("中a"), "37caf0ee262229a9ddc60877eec6883f");
  EXPECT_EQ(Md5("中a"), Md5Bytes("\x2D\x61"));
  EXPECT_EQ(FromHex(Sha256Bytes("abc")).substr(0, 2), "\xBA\x78");
  EXPECT_EQ(FromHex("abc") + FromHex("zz"), "");
}

TEST(Codec, Base64) {
  for (const auto& [plain, coded] :
       {std::pair("", ""), std::pair("f", "Zg=="), std::pair("fo", "Zm8="),
        std::pair("foo", "Zm9v"), std::pair("foobar", "Zm9vYmFy"), std::pair("Man", "TWFu")}) {
    EXPECT_EQ(EncodeBase64(plain), coded);
    EXPECT_EQ(DecodeBase64(coded), plain);
  }
  EXPECT_EQ(DecodeBase64("TW E"), "Ma");
  EXPECT_EQ(DecodeBase64("Zm9v\r\nYmFy中"), "foobar");
  EXPECT_EQ(DecodeBase64("Zm9v=YmFy"), "foo");
}

TEST(ObjectCodec, WritesAndReadsTheKnownForms) {
  const Value list = Value::List();
  const struct {
    Value value;
    std::string_view hex;
  } cases[] = {
      {ParseJson(R"({"a":1})"), "0a0b01036104010 1"},
      {ParseJson(R"([1,"a",true])"), "0907010401 0603 61 03"},
      {ParseJson(R"({"a":"a"})"), "0a0b0103 61 0600 01"},
      {MakeRef<Bytes>(std::string_view("\1\2")), "0c050102"},
      {Value::List({list, list}), "09050109010 10902"},
      {-1, "04ffffffff"},
      {128, "04810 0"},
      {2097152, "0480c08000"},
      {268435455, "04bfffffff"},
      {268435456, "0541b0000000000000"},
      {-0.0, "058000000000000000"},
      {Value(), "00"},
      {ParseJson(R"([{"a":2,"":3},{"a":2}])"), "090501 0a0b0103610402 01 0a0100040201"},
  };
  for (const auto& c : cases) {
    const Ref<Bytes> bytes = WriteObject(c.value);
    EXPECT_EQ(ToHex(bytes->view()), ReplaceAll(c.hex, " ", ""));
    const Value back = ReadObject(*bytes);
    EXPECT_EQ(back.kind(), c.value.kind());
    EXPECT_EQ(WriteObject(back)->view(), bytes->view());
  }
}

TEST(ObjectCodec, ReadsWhatOthersWrite) {
  const struct {
    std::string_view what, hex, json;
  } cases[] = {
      {"class with a fixed and an open member", "0a1b03430361 0402 036206 02 01",
       R"({"a":2,"b":"a"})"},
      {"sealed class twice", "090501 0a130343 0361 0402 0a01 0403", R"([{"a":2},{"a":3}])"},
      {"list with names", "0905 0361 0409 01 0401 0402", R"({"0":1,"1":2,"a":9})"},
      {"date", "0801 4024000000000000", "10"},
      {"whole numbers", "0d0500 fffffffe 00000003", "[-2,3]"},
      {"reals", "0f0300 3ff8000000000000", "[1.5]"},
      {"objects", "100500 01 0401 01", "[1,null]"},
      {"dictionary", "110300 0407 0603 61", R"({"7":"a"})"},
      {"XML", "0b0761 62 63", R"("abc")"},
      {"a tree inside itself", "09030 1 0900", "none"},
      {"class with a form of its own", "0a070343", "none"},
      {"more than there is", "09ffffff01 01", "none"},
      {"unknown marker", "12", "none"},
  };
  for (const auto& c : cases) {
    const Value value = ReadObject(*FromText(FromHex(ReplaceAll(c.hex, " ", ""))));
    EXPECT_EQ(value.isNone() ? "none" : *WriteJson(value), c.json) << c.what;
  }
  Value loop = Value::List();
  loop.Push(loop);
  EXPECT_FALSE(WriteObject(loop));
  loop.Clear();
}

TEST(ObjectCodec, ReadsAsDeepAsItWrites) {
  Value deep = 1;
  for (int i = 0; i < 256; ++i) deep = Value::List({deep});
  EXPECT_TRUE(ReadObject(*WriteObject(deep)).isList());
  EXPECT_FALSE(WriteObject(Value::List({deep})));
}

TEST(ObjectCodec, DecodesTablesOfEitherForm) {
  const Value table = ParseJson(R"({"1":{"name":"a"}})");
  EXPECT_EQ(DecodeTable(*WriteObject(table))["1"]["name"].text(), "a");
  EXPECT_EQ(DecodeTable(*FromText(R"( {"1":{"name":"a"}})"))["1"]["name"].text(), "a");
  EXPECT_TRUE(DecodeTable(*FromText("{")).isNone());
}

TEST(Json, ReadsStrictlyAndMendsTexts) {
  const struct {
    std::string_view text, again;
  } cases[] = {
      {"\xEF\xBB\xBF {\"b\" : [1.50, -0, 1e3 ] , \"a\":{} } ", R"({"b":[1.5,0,1000],"a":{}})"},
      {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
      {R"("\u4e2d\ud83d\ude00\ud83dx\/\n\u0001")", "\"中😀\uFFFDx/\\n\\u0001\""},
      {"\"a\xFF\"", "\"a\uFFFD\""},
      {"123456789012345678901234567890", "1.2345678901234568e+29"},
      {"", "null"},
      {"1 2", "null"},
      {"[1,]", "null"},
      {"{a:1}", "null"},
      {"01", "null"},
      {"[1", "null"},
      {"\"a\nb\"", "null"},
      {"nul", "null"},
      {"+1", "null"},
      {"1.", "null"},
      {"{\"a\"}", "null"},
      {"\"\\x\"", "null"},
      {"\"\\u12g4\"", "null"},
      {"'a'", "null"},
  };
  for (const auto& c : cases) EXPECT_EQ(*WriteJson(ParseJson(c.text)), c.again) << c.text;
  EXPECT_TRUE(ParseJson(std::string(513, '[') + std::string(513, ']')).isNull());
  EXPECT_FALSE(ParseJson(std::string(512, '[') + std::string(512, ']')).isNull());
}

TEST(Json, NamesThePlaceOfAnError) {
  JsonError error;
  EXPECT_TRUE(ParseJsonStrict("{\n  \"中\": x\n}", error).isNull());
  EXPECT_EQ(error.line, 2);
  EXPECT_EQ(error.column, 8);
  EXPECT_FALSE(error.text.empty());
}

TEST(Json, LeavesOutWhatItCannotHold) {
  const Value value =
      Value::Record({{"none", Value()},
                     {"call", Value::FunctionOf({})},
                     {"list", Value::List({Value(), Value::FunctionOf({}), 0.0 / 0.0})},
                     {"bytes", MakeRef<Bytes>()}});
  EXPECT_EQ(*WriteJson(value), R"({"list":[null,null,null],"bytes":null})");
  EXPECT_EQ(*WriteJsonPretty(ParseJson(R"({"a":[1,{}]})")),
            "{\n  \"a\": [\n    1,\n    {}\n  ]\n}\n");
}

TEST(Xml, ReadsElementsAttributesAndText) {
  const auto root = ParseXml(
      "\xEF\xBB\xBF<?xml version='1.0'?><!-- c -->\n<r a='1' b='x &amp; y'> <s n='1'/>"
      "<t> in  ner </t> <s n='2'/> </r>");
  ASSERT_TRUE(root);
  EXPECT_EQ(root->name, "r");
  EXPECT_EQ(root->attribute("a").toInt(), 1);
  EXPECT_EQ(root->attribute("b").text(), "x & y");
  EXPECT_EQ(root->attribute("c").toInt(), 0);
  EXPECT_EQ(root->child("t")->text, " in  ner ");
  EXPECT_EQ(root->text, "");
  EXPECT_EQ(root->childrenNamed("s")[1]->attribute("n").toInt(), 2);
  for (const std::string_view broken :
       {"", "text", "<a>", "<a></b>", "<a/><b/>", "<a b=1/>", "text <a/>", "<a/> text"}) {
    EXPECT_FALSE(ParseXml(broken)) << broken;
  }
}

TEST(Zip, GivesEachEntryAgainAndAgain) {
  const ZipEntry entries[] = {
      {"dir/", nullptr}, {"dir/中.txt", FromText(std::string(5000, 'x'))}, {"empty", FromText("")}};
  Ref<Bytes> file = WriteZip(entries);
  EXPECT_EQ(file->view(), WriteZip(entries)->view());
  const Ref<Zip> zip = Zip::Open(file);
  file->Clear();
  ASSERT_TRUE(zip);
  EXPECT_EQ(zip->names(), (std::vector<std::string>{"dir/", "dir/中.txt", "empty"}));
  zip->Read("dir/中.txt")->Clear();
  EXPECT_EQ(zip->Read("dir/中.txt")->size(), 5000u);
  EXPECT_EQ(zip->Read("empty")->size(), 0u);
  EXPECT_FALSE(zip->Read("missing"));
  EXPECT_FALSE(zip->Read(7));
  EXPECT_FALSE(Zip::Open(FromText("PK, but no archive")));
}

TEST(Bytes, ReadsNumbersOfBothOrdersAndStaysAtTheEnd) {
  Bytes bytes;
  bytes.WriteU16(0x0102);
  bytes.WriteLeU32(0x01020304);
  bytes.WriteF64(1.5);
  bytes.WriteLeF32(-2);
  bytes.Write("中\xFF");
  EXPECT_EQ(ToHex(bytes.view()), "0102040302013ff8000000000000000000c0e4b8adff");
  EXPECT_EQ(bytes.ReadU16(), 0x0102);
  EXPECT_EQ(bytes.ReadLeU32(), 0x01020304u);
  EXPECT_EQ(bytes.ReadF64(), 1.5);
  EXPECT_EQ(bytes.ReadLeF32(), -2);
  bytes.Compact();
  EXPECT_THROW(bytes.ReadF64(), DataError);
  EXPECT_EQ(bytes.ReadText(), "中\uFFFD");
}

TEST(SafePath, StaysInsideItsFolder) {
  const struct {
    std::string_view text, path;
  } cases[] = {
      {"res/cfg/a.cfg", "res/cfg/a.cfg"},
      {"res/头像/1.png", "res/头像/1.png"},
      {"res/..a", "res/..a"},
      {"./res//a", "res/a"},
      {"/res/a", ""},
      {"", ""},
      {"..", ""},
      {".", ""},
      {"a/../b", ""},
      {"a\\b", ""},
      {"c:a", ""},
      {"a\nb", ""},
  };
  for (const auto& c : cases) {
    const auto path = SafePath::Parse(c.text);
    EXPECT_EQ(path ? path->text() : "", c.path) << c.text;
  }
  EXPECT_EQ(SafePath::ParseRooted("/res/a")->name(), "a");
  EXPECT_FALSE(SafePath::ParseRooted("//../a"));
  EXPECT_FALSE(SafePath::Parse(std::string(256, 'a')));
  EXPECT_TRUE(SafePath::Parse(std::string(255, 'a')));
  EXPECT_TRUE(SafeName("uid_1-2.png"));
  for (const auto name : {"", ".a", "a/b", "a b", "中"}) EXPECT_FALSE(SafeName(name)) << name;
}

TEST(Text, CountsAndCutsUtf16Units) {
  const Utf16 text("中a😀b");
  EXPECT_EQ(text.size(), 5u);
  EXPECT_EQ(text.sub(0, 3), "中a");  // half a pair is dropped
  EXPECT_EQ(text.sub(3), "b");
  EXPECT_EQ(text.find("b"), 4u);
  EXPECT_EQ(Utf16Length("a\xFF"), 2u);
  EXPECT_EQ(CleanUtf8("\xC0\x80\xE4\xB8"), "\uFFFD\uFFFD\uFFFD\uFFFD");
}

TEST(Text, ReplacesSplitsAndEscapes) {
  EXPECT_EQ(ReplaceFirst("@n@ and @n@", "@n@", "$&"), "$& and @n@");
  EXPECT_EQ(ReplaceUntilGone("aaaab", "aa", "a"), "ab");
  EXPECT_EQ(ReplaceUntilGone("a", "a", "a"), "a");
  EXPECT_EQ(Split("a,,b", ",").size(), 3u);
  EXPECT_EQ(EscapeForm("a b&中~"), "a%20b%26%E4%B8%AD~");
  EXPECT_EQ(EscapeUri("http://a/b?c=中 "), "http://a/b?c=%E4%B8%AD%20");
  EXPECT_EQ(PercentDecode("a%20b+%zz%4", true), "a b %zz%4");
}

}  // namespace
}  // namespace base
