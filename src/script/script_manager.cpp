#include "script/script_manager.h"

#include <algorithm>

#include "base/events/guarded.h"

namespace script {

void ScriptManager::setup(const base::Value& root) {
  script_.init(root);
  sources_.clear();
  requests_.clear();
}

void ScriptManager::loadASCriptArrClasses(std::vector<std::string> urls,
                                          std::vector<std::string> names,
                                          base::Callback<> complete) {
  requests_.push_back({std::move(urls), std::move(names), std::move(complete)});
  LoadNext();
}

void ScriptManager::loadASCriptFromString(std::string url, std::string name, std::string text) {
  sources_.push_back({std::move(name), std::move(url), std::move(text)});
}

ScriptManager::ASCriptModel* ScriptManager::Find(std::string ASCriptModel::*field,
                                                 std::string_view wanted) {
  const auto found = std::find_if(sources_.begin(), sources_.end(),
                                  [&](const auto& source) { return source.*field == wanted; });
  return found == sources_.end() ? nullptr : &*found;
}

void ScriptManager::LoadNext() {
  while (!loading_ && !requests_.empty()) {
    const ASCriptLoadModel request = std::move(requests_.back());
    requests_.pop_back();
    std::vector<std::string> missing;
    for (std::size_t i = 0; i < request.urlArr.size(); ++i) {
      const std::string& url = request.urlArr[i];
      if (url.empty()) continue;
      const ASCriptModel* source = Find(&ASCriptModel::url, url);
      if (!source) {
        source = &sources_.emplace_back(i < request.nameArr.size() ? request.nameArr[i] : "", url);
      }
      if (source->data.empty()) missing.push_back(url);
    }
    if (missing.empty() || !loader_) {
      base::Guarded("scripts are there", request.completeFun);
      continue;
    }
    loading_ = true;
    const base::Weak<ScriptManager> self(this);
    loader_(missing, [self, complete = request.completeFun](const base::Value& texts) {
      if (self) self->Take(texts, complete);
    });
  }
}

void ScriptManager::Take(const base::Value& texts, const base::Callback<>& complete) {
  for (ASCriptModel& source : sources_) {
    if (texts.has(source.url)) source.data = texts[source.url].textOr("");
  }
  loading_ = false;
  base::Guarded("scripts are there", complete);
  LoadNext();
}

base::Ref<DY> ScriptManager::getASCriptClassWithName(std::string_view name, std::string_view type) {
  ASCriptModel* source = Find(&ASCriptModel::name, name);
  return source ? Object(*source, type) : nullptr;
}

base::Ref<DY> ScriptManager::getASCriptClassWithUrl(std::string_view url, std::string_view type) {
  ASCriptModel* source = Find(&ASCriptModel::url, url);
  return source ? Object(*source, type) : nullptr;
}

base::Ref<DY> ScriptManager::Object(ASCriptModel& source, std::string_view type) {
  if (!source.data.empty() && !source.isUpLoad) {
    script_.LoadFromString(source.data);
    source.isUpLoad = true;
  }
  if (type != SINGLE) return source.data.empty() ? nullptr : script_.New(source.name);
  if (!source.singleCls) source.singleCls = script_.New(source.name);
  return source.singleCls;
}

base::Value ScriptManager::CallDelivered(const std::string& name,
                                         const std::function<std::string()>& source,
                                         const std::string& method,
                                         std::span<const base::Value> arguments) {
  base::Ref<DY> object = getASCriptClassWithName(name);
  if (!object) {
    loadASCriptFromString("", name, source());
    object = getASCriptClassWithName(name);
  }
  return object ? object->call(method, arguments) : base::Value();
}

}  // namespace script
