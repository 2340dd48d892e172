#include "script/as_script_manager.h"

#include "base/events/guarded.h"

namespace script {

void ASCriptManager::RegistClassByLoad(std::string className, std::string url, base::Value actions,
                                       Done done) {
  if (script_.hasShared(className)) {
    DoAction(actions);
    if (done) done(true);
    return;
  }
  queue_.push_back({std::move(className), std::move(url), std::move(actions), std::move(done)});
  LoadNext();
}

void ASCriptManager::LoadNext() {
  if (loading_ || queue_.empty()) return;
  loading_ = true;
  Item item = std::move(queue_.front());
  queue_.pop_front();
  if (slots_.TrueURL) item.url = slots_.TrueURL(item.url);
  if (!slots_.load) return Finish(item, {});
  slots_.load({item.url}, [self = base::Weak<ASCriptManager>(this), item](const Texts& texts) {
    if (self) self->Finish(item, texts);
  });
}

void ASCriptManager::Finish(const Item& item, const Texts& texts) {
  loading_ = false;
  bool ok = false;
  if (const base::Value text = texts.byAddress[item.url]; text.isText()) {
    // A text that is no class fails this item alone.
    ok = base::Guarded("script " + item.className,
                       [&] { RegistClassByCode(text.text(), item.doAction); });
  } else {
    base::ReportError("script " + item.className,
                      item.url + ": " + (texts.error.empty() ? "missing" : texts.error));
    if (slots_.ShowMsg) slots_.ShowMsg("这个页面打不开，请稍后再试。");
  }
  if (item.done) base::Guarded("script " + item.className, [&] { item.done(ok); });
  LoadNext();
}

void ASCriptManager::RegistClassByCode(std::string_view text, const base::Value& actions) {
  script_.LoadFromString(text);
  DoAction(actions);
}

void ASCriptManager::DoAction(const base::Value& actions) {
  const base::Value list = actions;
  for (std::size_t i = 0; i < list.items().size(); ++i) {
    const base::Value action = list[i];
    const std::string className = action["className"].textOr("");
    const std::string type = action["type"].textOr("");
    // Why there is no such class has been told: nothing is left to delete.
    if (type == "deleteClass" && !script_.hasScript(className)) continue;
    const base::Ref<DY> object = GetClassInstance(className);
    if (type == "setParam") {
      for (const base::Value& field : action["param"].items()) {
        object->SetProperty(field["name"].textOr(""), field["value"], base::kScript);
      }
    } else if (type == "doFun" || type == "callFun") {
      object->call(action["funName"].textOr(""), action["param"].items());
    } else if (type == "deleteClass") {
      DeleteClassInstance(className);
    }
  }
}

}  // namespace script
