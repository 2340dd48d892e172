// script_manager.h
// Script classes with the places they come from: their sources by name and address. A text is read
// when the first object of its class is wanted.
#pragma once

#include <deque>
#include <string>
#include <vector>

#include "base/events/callback.h"
#include "script/script.h"
#include "script/texts.h"

namespace script {

class ScriptManager : public base::Counted {
 public:
  static constexpr const char* SINGLE = "single";      // the one object that all share
  static constexpr const char* NEWCLASS = "newClass";  // another one each time

  explicit ScriptManager(Script& script, TextLoader load = {})
      : script_(script), load_(std::move(load)) {}

  // Begins anew with this root object; sources and waiting requests are dropped.
  void setup(const base::Value& root);

  // Loads the sources that are not there yet; the newest request is served first. The callback may
  // come inside the call, and comes also when a text could not be had.
  void loadASCriptArrClasses(std::vector<std::string> urls, std::vector<std::string> names,
                             base::Callback<> complete = {});
  void loadAsCriptSingleClass(std::string url, std::string name, base::Callback<> complete = {}) {
    loadASCriptArrClasses({std::move(url)}, {std::move(name)}, std::move(complete));
  }
  // A source given as text. An earlier one of the same name goes first.
  void loadASCriptFromString(std::string url, std::string name, std::string text) {
    sources_.push_back({std::move(name), std::move(url), std::move(text)});
  }

  // Empty when there is no such source; throws ScriptError when it cannot be read or made.
  base::Ref<DY> getASCriptClassWithName(std::string_view name, std::string_view type = SINGLE) {
    return Object(Find(&ASCriptModel::name, name), type);
  }
  base::Ref<DY> getASCriptClassWithUrl(std::string_view url, std::string_view type = SINGLE) {
    return Object(Find(&ASCriptModel::url, url), type);
  }

 private:
  struct ASCriptModel {
    std::string name, url;
    std::string data;       // the text; empty until it is there
    bool isUpLoad = false;  // read by the interpreter
  };
  struct ASCriptLoadModel {
    std::vector<std::string> urlArr, nameArr;
    base::Callback<> completeFun;
  };

  // The first source whose name or address is the wanted one; else null.
  ASCriptModel* Find(std::string ASCriptModel::*field, std::string_view wanted);
  void LoadNext();
  void Take(const base::Value& texts, const base::Callback<>& complete);
  base::Ref<DY> Object(ASCriptModel* source, std::string_view type);

  Script& script_;
  TextLoader load_;
  std::deque<ASCriptModel> sources_;
  std::vector<ASCriptLoadModel> requests_;
  bool loading_ = false;
};

}  // namespace script
