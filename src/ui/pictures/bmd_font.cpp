#include "ui/pictures/bmd_font.h"

#include "base/events/error.h"
#include "core/game_manager.h"
#include "core/ground.h"
#include "net/loads/load_class.h"
#include "platform/draw2d/text/font.h"
#include "ui/sl_ui_maker.h"

namespace ui {
namespace {

constexpr const char *kDescription = "res/font/bmfont.fnt", *kPicture = "res/font/bmfont_0.png";

const base::Ref<base::Bytes> BytesOf(const net::LoadEntry& loaded) {
  if (loaded.error) throw base::DataError(loaded.errorInfo + " " + loaded.resName);
  return loaded.data.bytes();
}

}  // namespace

void BmdFont::Init(const base::Callback<>& done) {
  if (std::exchange(asked_, true)) return done();
  core::Ground& ground = maker_.game.ground;
  const auto load = [&](const char* path) {
    return net::LoadClass::createUrlLoader(ground.files.Address(path), path);
  };
  ground.loads.LoadBatchList({load(kDescription), load(kPicture)},
                             {&maker_, [=, this](auto& files) {
                                const auto description = BytesOf(files[0]);
                                const Ref<Texture> picture = Texture::Decode(BytesOf(files[1]));
                                if (!description)
                                  throw base::DataError("load bmdFont xml source error!");
                                if (!picture)
                                  throw base::DataError("load bmdFont png source error!");
                                if (!asked_) return;  // released meanwhile
                                platform::draw2d::RegisterBitmapFont(BmFontName_Tahoma, picture,
                                                                     description->view());
                                done();
                              }});
}

void BmdFont::Release() {
  platform::draw2d::RemoveBitmapFont(BmFontName_Tahoma);
  asked_ = false;
}

}  // namespace ui
