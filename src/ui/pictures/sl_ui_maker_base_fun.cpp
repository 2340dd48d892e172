#include "ui/pictures/sl_ui_maker_base_fun.h"

#include <fmt/format.h>

#include <algorithm>

#include "core/game_manager.h"
#include "core/ground.h"
#include "net/loads/texture_restore.h"
#include "platform/draw2d/paint/draw_into.h"
#include "platform/draw2d/paint/symbol_library.h"
#include "ui/pictures/sl_filters_manager.h"
#include "ui/pictures/sl_scale_grid_config.h"
#include "ui/pictures/sl_texture_atlas.h"
#include "ui/sl_ui_maker.h"

namespace ui {

using platform::draw2d::SharedFormat;

namespace {

// Filters that draw the same have the same text.
std::string KeyOf(const TextEffects& filters) {
  std::string key;
  for (const auto& filter : filters) {
    key += '_';
    if (const auto* glow = std::get_if<platform::draw2d::Glow>(&filter)) {
      key += fmt::format("{:x},{},{},{},{},{}", glow->colour, glow->alpha, glow->blurX, glow->blurY,
                         glow->strength, glow->quality);
    } else if (const auto* shadow = std::get_if<platform::draw2d::DropShadow>(&filter)) {
      key += fmt::format("{},{},{:x},{},{},{},{},{}", shadow->distance, shadow->angle,
                         shadow->colour, shadow->alpha, shadow->blurX, shadow->blurY,
                         shadow->strength, shadow->quality);
    } else {
      const auto& numbers = std::get<platform::draw2d::ColourMatrix>(filter).numbers;
      key += fmt::format("{}", fmt::join(numbers, ","));
    }
  }
  return key;
}

}  // namespace

// ---- Widgets

Ref<Widget> SLUIMakerBaseFun::GetItemFromPool(Text className) {
  const auto free = pool_.find(className);
  if (free == pool_.end() || free->second.empty()) {
    const Ref<Widget> made = maker_.widgets.Make(className, maker_);
    if (made) made->classPath = className;
    return made;
  }
  Ref<Widget> widget = std::move(free->second.back());
  free->second.pop_back();
  return widget;
}

void SLUIMakerBaseFun::BackItemToPool(const Ref<Widget>& widget) {
  if (!widget || widget->classPath.empty()) return;
  widget->SetPosition(0, 0);
  widget->SetPivot(0, 0);
  widget->SetScale(1);
  widget->SetRotation(0);
  widget->SetAlpha(1);
  widget->SetVisible(true);
  widget->SetFilter({});
  widget->SetClip({});
  widget->SetBlend(platform::draw2d::Blend::Normal);
  widget->touchable = true;
  auto& free = pool_[widget->classPath];
  if (std::ranges::find(free, widget) == free.end()) free.push_back(widget);
}

// ---- Pictures

SLUIMakerBaseFun::Symbol* SLUIMakerBaseFun::SymbolOf(Text className) {
  const auto known = symbols_.find(className);
  if (known != symbols_.end()) return &known->second;
  auto& library = maker_.game.ground.library;
  const Ref<Node> node = library.Make(className);
  if (!node) return nullptr;
  if (const auto grid = library.gridOf(className)) maker_.grids.RegistScaleGrid(className, *grid);
  return &symbols_.emplace(className, Symbol{node->width(), node->height()}).first->second;
}

Ref<Texture> SLUIMakerBaseFun::GetTexture(Text className, const Drawn& drawn) {
  if (const Ref<Texture> texture = maker_.atlas.GetTexture(className)) return texture;
  Symbol* symbol = SymbolOf(className);
  if (!symbol) return {};
  const auto side = [](double scale, double wanted, double natural) {
    return int(scale > 0 ? natural * scale : wanted > 0 ? wanted : natural);
  };
  const int width = side(drawn.scaleX, drawn.width, symbol->width);
  const int height = side(drawn.scaleY, drawn.height, symbol->height);
  const std::string filters = KeyOf(maker_.filters.GetFilters(drawn.filters));
  Ref<Texture>& texture =
      symbol->textures[fmt::format("{}x{}{}_{}", width, height, filters, drawn.alpha)];
  if (texture) return texture;
  const auto draw = [=, this, name = std::string(className)] {
    return Draw(name, width, height, drawn);
  };
  texture = Texture::Make(draw());
  maker_.game.ground.textures.AddTextureBmd(texture, draw);
  return texture;
}

Ref<Bitmap> SLUIMakerBaseFun::Draw(const std::string& className, int width, int height,
                                   const Drawn& drawn) const {
  const auto bitmap = base::MakeRef<Bitmap>(std::max(width, 1), std::max(height, 1));
  const Ref<Node> node = maker_.game.ground.library.Make(className);
  if (node && node->width() > 0 && node->height() > 0) {
    platform::draw2d::DrawInto(
        *bitmap, *node,
        {.matrix = platform::draw2d::Matrix::Scale(width / node->width(), height / node->height()),
         .alpha = drawn.alpha});
  }
  const TextEffects filters = maker_.filters.GetFilters(drawn.filters);
  return filters.empty() ? bitmap : platform::draw2d::WithEffects(*bitmap, filters);
}

void SLUIMakerBaseFun::ClearItemTexture(Text className) {
  const auto found = symbols_.find(className);
  if (found == symbols_.end()) return;
  const auto natural = found->second.textures.extract(
      fmt::format("{}x{}_1", int(found->second.width), int(found->second.height)));
  if (natural) maker_.game.ground.textures.DltTexture(natural.mapped());
}

Ref<Texture> SLUIMakerBaseFun::GetColorTexture(std::uint32_t argb) {
  Ref<Texture>& texture = colours_[argb];
  if (!texture) texture = Texture::OfColour(argb);
  return texture;
}

void SLUIMakerBaseFun::ReleaseAll() {
  for (const auto& [name, symbol] : symbols_) {
    for (const auto& [key, texture] : symbol.textures) {
      maker_.game.ground.textures.DltTexture(texture);
    }
  }
  symbols_.clear();
  colours_.clear();
  pool_.clear();
}

// ---- Texts

Ref<Bitmap> SLUIMakerBaseFun::createStrCacheBmd(const std::string& html, const TextStyle& style) {
  const auto field = MakeTextBox(html, style);
  const auto bitmap =
      base::MakeRef<Bitmap>(std::max(int(field->width()), 1), std::max(int(field->height()), 1));
  platform::draw2d::DrawInto(*bitmap, *field);
  return bitmap;
}

Point SLUIMakerBaseFun::GetTextSize(const std::string& html, const TextStyle& style) {
  constexpr double kMargin = 5;
  const auto field = MakeTextBox(html, style);
  return {field->width() + kMargin, field->height() + kMargin};
}

platform::draw2d::TextFormat SLUIMakerBaseFun::GetTextformat(const Value& pairs) {
  const auto format = base::MakeRef<SharedFormat>();
  for (const Value& pair : pairs.items()) format->SetProperty(pair[0].text(), pair[1]);
  return format->format;
}

// ---- Descriptions

Value SLUIMakerBaseFun::GetSenderCallback(const Sender& sender, const Value& callback) {
  if (callback.function()) return callback;
  return sender && !callback.text().empty() ? sender->GetMethod(callback.text()) : Value();
}

void SLUIMakerBaseFun::RegistGridCfg(const Value& grids) {
  for (const Value& grid : grids.items()) {
    maker_.grids.RegistScaleGrid(grid["className"].text(),
                                 {grid["x"].toNumber(), grid["y"].toNumber(),
                                  grid["width"].toNumber(), grid["height"].toNumber()});
  }
}

}  // namespace ui
