// prop_pictures.h
// The pictures of items, by their ids.
#pragma once

#include <deque>
#include <string>

#include "core/tables.h"
#include "net/loads/cnet.h"
#include "platform/draw2d/texture/texture.h"

namespace core {

struct PropPicture {
  enum Code {
    CODE_SUCCESS = 0,
    CODE_MIS_PROP_CON = 3,  // there is no table of items
    CODE_MIS_PROP_CFG = 4,  // the table lacks the item
    CODE_MIS_PROP_RES = 5,  // the picture could not be loaded
  } code = CODE_SUCCESS;
  std::string propId;
  base::Ref<platform::draw2d::Texture> texture;  // only on success
};

class PropPictures : public base::Counted {
 public:
  using CallBack = base::Callback<const PropPicture&>;

  PropPictures(net::CNet& net, const Tables& tables) : net_(net), tables_(tables) {}

  // Requests are served in their order. 1, and no answer, without an id or a callback.
  int GetPropTexture(const std::string& propId, CallBack callBack);

 private:
  struct PropItem {
    std::string propId;
    CallBack callBack;
  };
  void Next();
  void End(PropPicture::Code code, base::Ref<platform::draw2d::Texture> texture = {});

  net::CNet& net_;
  const Tables& tables_;
  std::deque<PropItem> waiting_;  // the first one is served
  bool busy_ = false;
};

}  // namespace core
