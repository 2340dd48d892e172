/*
 * Fetches script texts by URL and makes objects of them. Requests wait in `requests_`; LoadNext
 * hands the URLs still without text to `load_`, and Take stores the answer, reports and goes on to
 * the next. `loading_` keeps it to one batch at a time. A text is parsed only when Object first
 * needs it.
 */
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

ScriptManager::ASCriptModel* ScriptManager::Find(std::string ASCriptModel::*field,
                                                 std::string_view wanted) {
  const auto found = std::find_if(sources_.begin(), sources_.end(),
                                  [&](const auto& source) { return source.*field == wanted; });
  return found == sources_.end() ? nullptr : &*found;
}

void ScriptManager::LoadNext() {
  while (!loading_ && !requests_.empty()) {
    // The newest request is served first.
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
      // A source that came back empty counts as missing, so a later request asks for it again.
      if (source->data.empty()) missing.push_back(url);
    }
    if (missing.empty() || !load_) {
      base::Guarded("scripts are there", request.completeFun);
      continue;
    }
    // Set before the call, because `load_` may answer at once and Take clears it.
    loading_ = true;
    // The answer may come after this manager is gone; then it is dropped.
    const base::Weak<ScriptManager> self(this);
    load_(missing, [self, complete = request.completeFun](const Texts& texts) {
      if (self) self->Take(texts.byAddress, complete);
    });
  }
}

void ScriptManager::Take(const base::Value& texts, const base::Callback<>& complete) {
  for (ASCriptModel& source : sources_) {
    if (texts.has(source.url)) source.data = texts[source.url].textOr("");
  }
  // Cleared before the callback, so a request made in there can start at once.
  loading_ = false;
  base::Guarded("scripts are there", complete);
  LoadNext();
}

base::Ref<DY> ScriptManager::Object(ASCriptModel* source, std::string_view type) {
  if (!source) return nullptr;
  if (!source->data.empty() && !source->isUpLoad) {
    script_.LoadFromString(source->data);
    // Marked after parsing, so a text that throws is tried again next time.
    source->isUpLoad = true;
  }
  if (type == SINGLE) return script_.Shared(source->name);
  return source->data.empty() ? nullptr : script_.New(source->name);
}

}  // namespace script
