// script_manager.h
// The script classes of the game: their sources by name and address, and one shared object of each.
// A text is read when its first object is wanted.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <vector>

#include "base/events/callback.h"
#include "script/script.h"

namespace script {

class ScriptManager : public base::Counted {
 public:
  // Loads texts one after another; the answer holds those that came, by address.
  using Loader = std::function<void(const std::vector<std::string>& urls,
                                    std::function<void(const base::Value& texts)> answer)>;
  static constexpr const char* SINGLE = "single";      // the one object that all share
  static constexpr const char* NEWCLASS = "newClass";  // another one each time

  explicit ScriptManager(Script& script, Loader loader = {})
      : script_(script), loader_(std::move(loader)) {}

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
  void loadASCriptFromString(std::string url, std::string name, std::string text);

  // Empty when there is no such source; throws ScriptError when it cannot be read or made.
  base::Ref<DY> getASCriptClassWithName(std::string_view name, std::string_view type = SINGLE);
  base::Ref<DY> getASCriptClassWithUrl(std::string_view url, std::string_view type = SINGLE);

  // Calls a method of a class that may have been delivered just now: `source` is asked for its text
  // when the name is new. None when there is no such class.
  base::Value CallDelivered(const std::string& name, const std::function<std::string()>& source,
                            const std::string& method, std::span<const base::Value> arguments);

 private:
  struct ASCriptModel {
    std::string name, url;
    std::string data;       // the text; empty until it is there
    bool isUpLoad = false;  // read by the interpreter
    base::Ref<DY> singleCls;
  };
  struct ASCriptLoadModel {
    std::vector<std::string> urlArr, nameArr;
    base::Callback<> completeFun;
  };

  // The first source whose name or address is the wanted one; else null.
  ASCriptModel* Find(std::string ASCriptModel::*field, std::string_view wanted);
  void LoadNext();
  void Take(const base::Value& texts, const base::Callback<>& complete);
  base::Ref<DY> Object(ASCriptModel& source, std::string_view type);

  Script& script_;
  Loader loader_;
  std::deque<ASCriptModel> sources_;
  std::vector<ASCriptLoadModel> requests_;
  bool loading_ = false;
};

}  // namespace script
