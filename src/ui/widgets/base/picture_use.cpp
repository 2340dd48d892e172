/*
 * Ties each request to a number that Load and Drop both raise, so that only the answer to the
 * latest one is passed on.
 */
#include "ui/widgets/base/picture_use.h"

#include <utility>

namespace ui {

void PictureUse::Load(base::Counted* owner, const std::string& url, SLLoadManager::Answer answer) {
  Drop();
  url_ = url;
  const int request = request_;
  maker_->pictures.LoadPic(url, {owner, [this, request, answer = std::move(answer)](
                                            const Ref<Texture>& texture, const std::string& error) {
                                   // After two loads, the answer to request 1 finds 2 here and is
                                   // ignored.
                                   if (request == request_) answer(texture, error);
                                 }});
}

void PictureUse::Drop() {
  ++request_;
  const std::string url = std::exchange(url_, "");
  if (!url.empty() && maker_) maker_->pictures.BackPic(url);
}

}  // namespace ui
