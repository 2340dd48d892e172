#include "social/chat/stream_words.h"

#include <algorithm>

#include "protocol/chat.h"

namespace social {
namespace {

using base::Bytes;
using base::Value;
using namespace protocol;

// How a part of a payload is written.
enum Kind { Text, Real, Byte, SignedByte, LastByte /* signed, and may be missing */ };

struct Field {
  const char* name;
  Kind kind = Text;
};

// What a frame says: one number, a text with its length in front, or these fields.
enum Form { kResult, kCounted, kFields, kFieldsIfAny /* nothing at all is no event */ };

struct Word {
  ChatCode code;
  std::string_view type;
  Form form = kResult;
  std::span<const Field> fields = {};
};

constexpr Field kSays[] = {{"uid"}, {"name"}, {"msg"}};
constexpr Field kWhispers[] = {{"suid"}, {"sname"}, {"tuid"}, {"tname"}, {"msg"}};
constexpr Field kPlayer[] = {{"playerID"}};
constexpr Field kMoves[] = {{"playerID"},      {"posX", Real},    {"posY", Real},   {"posZ", Real},
                            {"targetX", Real}, {"targetY", Real}, {"targetZ", Real}};
constexpr Field kBody[] = {{"playerID"}, {"bodyID"}};
constexpr Field kLevel[] = {{"playerID"}, {"level", Byte}};
constexpr Field kAction[] = {{"playerID"}, {"actionID"}, {"angle", Real}};
constexpr Field kSpeed[] = {{"playerID"}, {"speed", Real}};
constexpr Field kVip[] = {{"playerID"}, {"vip", SignedByte}};
constexpr Field kComes[] = {
    {"playerID"},    {"playerName"}, {"level", Byte},   {"bodyID"},        {"posX", Real},
    {"posY", Real},  {"posZ", Real}, {"targetX", Real}, {"targetY", Real}, {"targetZ", Real},
    {"speed", Real}, {"actionID"},   {"angle", Real},   {"groupID"},       {"vip", LastByte}};

constexpr Word kWords[] = {
    {PACKAGECODE_LOGINR, StreamEvent::LOGINRESPONSE},
    {PACKAGECODE_WORLDC, StreamEvent::WORLDCHANNEL, kFields, kSays},
    {PACKAGECODE_GROUPC, StreamEvent::GROUPCHANNEL, kFields, kSays},
    {PACKAGECODE_PERSONC, StreamEvent::PERSONCHANNEL, kFields, kWhispers},
    {PACKAGECODE_WORLDR, StreamEvent::WORLDRESPONSE},
    {PACKAGECODE_GROUPR, StreamEvent::GROUPRESPONSE},
    {PACKAGECODE_PERSONR, StreamEvent::PERSONRESPONSE},
    {PACKAGECODE_WORLDCMDC, StreamEvent::WORLDCHANNELCMD, kFields, kSays},
    {PACKAGECODE_GROUPCMDC, StreamEvent::GROUPCHANNELCMD, kFields, kSays},
    {PACKAGECODE_PERSONCMDC, StreamEvent::PERSONCHANNELCMD, kFields, kWhispers},
    {PACKAGECODE_WORLDCMDR, StreamEvent::WORLDRESPONSE},
    {PACKAGECODE_GROUPCMDR, StreamEvent::GROUPRESPONSE},
    {PACKAGECODE_PERSONCMDR, StreamEvent::PERSONRESPONSE},
    {PACKAGECODE_ENTERGROUPC, StreamEvent::ENTER_GROUP, kFieldsIfAny, kPlayer},
    {PACKAGECODE_LEAVEGROUPC, StreamEvent::LEAVE_GROUP, kFieldsIfAny, kPlayer},
    {PACKAGECODE_MOVEC, StreamEvent::MAP_MOVE, kFieldsIfAny, kMoves},
    {PACKAGECODE_BODYCHANGEC, StreamEvent::MAP_BODYCHANGE, kFieldsIfAny, kBody},
    {PACKAGECODE_ADDPLAYERC, StreamEvent::MAP_ADDPLAER, kFieldsIfAny, kComes},
    {PACKAGECODE_DELPLAYERC, StreamEvent::MAP_DELPLAYER, kFieldsIfAny, kPlayer},
    {PACKAGECODE_LEVELCHANGEC, StreamEvent::MAP_LEVELCHANGE, kFieldsIfAny, kLevel},
    {PACKAGECODE_PLAYACTIONC, StreamEvent::MAP_PLAYACTION, kFieldsIfAny, kAction},
    {PACKAGECODE_SPEEDCHANGEC, StreamEvent::MAP_SPEEDCHANGE, kFieldsIfAny, kSpeed},
    {PACKAGECODE_SETVIPC, StreamEvent::VIPCHANGE, kFields, kVip},
    {PACKAGECODE_URLR, StreamEvent::URL_RESPOND},
    {PACKAGECODE_URLC, StreamEvent::URL_DATA, kCounted},
    {PACKAGECODE_RELOGIN, StreamEvent::RELOGIN},
};

Value ReadField(Bytes& payload, Kind kind) {
  switch (kind) {
    case Text: {
      const auto text = ReadText(payload);
      return text ? Value(*text) : Value();
    }
    case Real:
      return payload.ReadF32();
    case Byte:
      return payload.ReadU8();
    case SignedByte:
      return payload.ReadI8();
    case LastByte:
      return payload.left() > 0 ? Value(payload.ReadI8()) : Value();
  }
  return {};
}

Value ReadData(Bytes& payload, const Word& word) {
  if (word.form == kResult) return payload.ReadI32();
  if (word.form == kCounted) {
    const std::uint32_t size = payload.ReadU32();
    return Value::Record({{"url", payload.ReadText(size)}});
  }
  Value data = Value::Record();
  for (const Field& field : word.fields) {
    const Value value = ReadField(payload, field.kind);
    if (!value.isNone()) data.Set(field.name, value);
  }
  return data;
}

}  // namespace

std::unique_ptr<StreamEvent> ReadEvent(const Frame& frame) {
  const auto word = std::find_if(std::begin(kWords), std::end(kWords),
                                 [&](const Word& one) { return one.code == frame.code; });
  if (word == std::end(kWords)) return nullptr;
  if (word->form == kFieldsIfAny && frame.payload->size() == 0) return nullptr;
  const auto packageID = static_cast<std::int32_t>(frame.packageID);
  try {
    Value data = ReadData(*frame.payload, *word);
    if (frame.code == PACKAGECODE_WORLDC) data.Set("vip", packageID >> 24 & 0x7F);
    if (frame.code == PACKAGECODE_RELOGIN && !(data.toUInt32() & kAgain)) return nullptr;
    return std::make_unique<StreamEvent>(word->type, frame.seconds * 1000.0, packageID,
                                         static_cast<int>(frame.code), data);
  } catch (const base::DataError&) {
    return nullptr;
  }
}

}  // namespace social
