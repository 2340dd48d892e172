// Levels, roles and the rules of fights, written out in full.
#include <algorithm>
#include <stdexcept>

#include "base/codec/codec.h"
#include "base/codec/json.h"
#include "base/events/error.h"
#include "content/tool/builder.h"
#include "content/tool/sources/expand.h"
#include "content/tool/sources/read_json.h"
#include "content/tool/sources/slip.h"
#include "platform/draw3d/model/model.h"

namespace content {
namespace {

using base::Value;

constexpr const char* kPieces = "world/pieces/";
constexpr std::string_view kScript = ".as";

// Where a script's text is meant, the name of a file beside the source stands for it.
void BringScripts(const Folder& sources, const std::string& folder, Value node) {
  for (const char* key : {"custScriptStr", "script"}) {
    const std::string name = node[key].textOr("");
    if (!name.ends_with(kScript)) continue;
    const auto text = sources.Read(folder + name);
    if (!text) throw Slip("there is no script " + name, name, key);
    node.Set(key, text->view());
  }
  for (const Value& item : node.items()) {
    if (item.isContainer()) BringScripts(sources, folder, item);
  }
}

Value ReadWithScripts(const Folder& sources, const std::string& source) {
  const Value whole = ReadJson(sources, source);
  try {
    BringScripts(sources, FolderOf(source), whole);
  } catch (const Slip& slip) {
    throw std::runtime_error(Tell(sources, source, slip));
  }
  return whole;
}

// Clients know a file by its size alone: blanks at its end give another one to what has changed.
std::string WithSizeOfItsOwn(std::string text) {
  const std::string twoDigits = base::Md5Bytes(text).substr(0, 2);
  text.append(std::stoul(twoDigits, nullptr, 16), ' ');
  return text;
}

}  // namespace

void Builder::World() {
  const std::vector<std::string> shared = FilesBelow(sources_, kPieces);
  const Value pieces = Pieces();
  const std::vector<std::string> all = FilesBelow(sources_, "world/");
  for (const std::string& source : all) {
    if (source.starts_with(kPieces) || source.ends_with(kScript)) continue;
    const std::string file = "res/world/" + PlainPath(source), model = FolderOf(file) + "body.ad3";
    std::vector<std::string> sources = shared;
    sources.push_back(source);
    std::ranges::copy_if(all, std::back_inserter(sources), [&](const std::string& other) {
      return other.ends_with(kScript) && FolderOf(other) == FolderOf(source);
    });
    if (plan_["files"].has(model)) sources.push_back(plan_["files"][model].toText());
    target_.Make({file}, sources, "world", [&] {
      try {
        const auto frames = [&](const std::string& action) { return FramesOf(model, action); };
        const Value whole = Expand(ReadWithScripts(sources_, source), pieces, frames);
        target_.Write(file, WithSizeOfItsOwn(base::WriteJson(whole).value()));
      } catch (const Slip& slip) {
        throw std::runtime_error(Tell(sources_, source, slip));
      } catch (const base::DataError& error) {
        throw Slip(model + ": " + error.what(), model);
      }
    });
  }
}

Value Builder::Pieces() const {
  Value pieces = Value::Record();
  for (const std::string& source : FilesBelow(sources_, kPieces)) {
    if (source.ends_with(kScript)) continue;
    const Value all = ReadWithScripts(sources_, source);
    for (const auto& [name, piece] : all.entries()) {
      if (pieces.has(name)) {
        const std::string word(name);
        throw std::runtime_error(Tell(sources_, source, {"piece " + word + " stands twice", word}));
      }
      pieces.Set(name, piece);
    }
  }
  return pieces;
}

// 0 for a clip that is not there.
int Builder::FramesOf(const std::string& model, const std::string& action) const {
  if (target_.MadeAt(model).empty()) throw Slip("plan.json names no file for " + model, "baseAct");
  for (const auto& part : platform::draw3d::DecodeModel(folder_.Read(model)->span()).parts) {
    for (const auto& clip : part.clips) {
      if (clip->name == action) return clip->frames;
    }
  }
  return 0;
}

// {to: from}: a finished file, or a folder with all that is in it ("…/"), under another name.
void Builder::Copies() {
  for (const auto& [to, from] : plan_["copies"].entries()) {
    const std::string place = from.toText();
    const std::vector<std::string> files = target_.MadeAt(place);
    if (files.empty()) throw Slip("there is no " + place + " to copy", place);
    for (const std::string& file : files) {
      const std::string other = std::string(to) + file.substr(place.size());
      target_.MakeText(other, std::string(folder_.Read(file)->view()));
    }
  }
}

}  // namespace content
