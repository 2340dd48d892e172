/*
 * Sets up the three interpreters and decides what their scripts can reach. All of them get random
 * numbers, the application's script files and the trace as output; the tickets' one also gets MD5
 * and Base64 here. Encrypt finds or loads a ticket's class through `signers`, which works on that
 * same interpreter, and lets it sign the text.
 */
#include "core/scripts.h"

#include "base/events/guarded.h"
#include "base/numbers/random.h"
#include "common/encoding.h"
#include "core/debug/trace_debug.h"
#include "net/loads/load_class.h"
#include "platform/storage/files.h"
#include "script/library/builtins.h"

namespace core {
namespace {

using base::Ref;
using base::Value;
using Arguments = std::span<const Value>;

// Scripts may pass fewer arguments than a function takes, so a place beyond the end gives
// `otherwise` and is not an error.
std::string TextAt(Arguments arguments, std::size_t place, std::string_view otherwise = "") {
  return place < arguments.size() ? arguments[place].textOr(otherwise) : std::string(otherwise);
}

Ref<script::HostClass> ClassOf(
    const char* name,
    std::initializer_list<std::pair<const char*, Value (*)(Arguments)>> functions) {
  const auto type = base::MakeRef<script::HostClass>(name);
  for (const auto& [member, function] : functions) {
    type->members.Set(member, Value::FunctionOf(function));
  }
  return type;
}

Value Hash(Arguments given) { return base::Md5(TextAt(given, 0)); }
Value Encode(Arguments given) {
  return base::EncodeBase64(TextAt(given, 0), TextAt(given, 1, base::kBase64));
}
Value Decode(Arguments given) {
  return common::Base64Decode(TextAt(given, 0), TextAt(given, 1, base::kBase64));
}

script::TextLoader Loader(net::LoadClass& loads) {
  // The loader keeps a reference to `loads`, which must outlive it.
  return [&loads](const std::vector<std::string>& addresses, const auto& answer) {
    std::vector<net::LoadEntry> list;
    for (const std::string& address : addresses) {
      // The address is passed as the name as well, because the answer files each text under its
      // entry's resName.
      list.push_back(net::LoadClass::createUrlLoader(address, address));
    }
    loads.LoadResourceList(std::move(list), [answer](const std::vector<net::LoadEntry>& loaded) {
      script::Texts texts{Value::Record()};
      for (const net::LoadEntry& entry : loaded) {
        if (const auto text = entry.data.bytes()) {
          texts.byAddress.Set(entry.resName, text->view());
        } else {
          // One failed entry does not stop the others: what was loaded is still delivered, beside
          // the error of the last failure.
          texts.error = entry.errorInfo;
        }
      }
      answer(texts);
    });
  };
}

}  // namespace

Scripts::Scripts(const platform::storage::Files& files, net::LoadClass& loads, base::Random& random,
                 TraceDebug& trace)
    : load(Loader(loads)), signers(tickets, load) {
  for (script::Script* each : {&stages, &panels, &tickets}) {
    // The function owns its branch of the generator and is mutable because each draw advances it.
    each->Allow(
        script::MathClass([chance = random.Branch("scripts")]() mutable { return chance.next(); }));
    each->readFile = [&files](const std::string& name) -> std::optional<std::string> {
      // The name "a/b" is read from "script/a/b.as"; a file that cannot be read gives nullopt.
      const auto text = files.application().Read("script/" + name + ".as");
      return text ? std::optional(std::string(text->view())) : std::nullopt;
    };
    each->output = [&trace](const std::string& line) { trace.Print(line); };
  }
  tickets.Allow(ClassOf("MD5", {{"hash", Hash}}));
  tickets.Allow(ClassOf("Base64v3", {{"encodeString", Encode}, {"decodeToString", Decode}}));
}

void Scripts::Rest() {
  for (script::Script* each : {&stages, &panels, &tickets}) each->Rest();
}

std::string Scripts::Encrypt(const std::string& text, const Value& ticket) {
  const std::string name = ticket["algorithmName"].textOr("");
  if (name.empty()) return text;
  // Assigned only by the last step below, so a failure on the way leaves it empty and the plain
  // text is returned.
  std::string proof;
  base::Guarded("signing a fight's result", [&] {
    // The lookup goes by name alone, so a source is decoded and loaded only while no class of that
    // name is there.
    Ref<script::DY> signer = signers.getASCriptClassWithName(name);
    if (!signer) {
      signers.loadASCriptFromString(
          "", name,
          common::Base64Decode(ticket["algorithm"].textOr(""), protocol::BASE64_CHARS_Encode));
      signer = signers.getASCriptClassWithName(name);
    }
    proof = signer->call("Encrypt", {text, ticket["algorithmParam"]}).text();
  });
  return proof.empty() ? text : proof;
}

}  // namespace core
