/*
 * Builds one tab out of two looks, each a back and a label taken from pools, and switches between
 * them. Init makes and measures both looks but chooses neither; SetTabSelectState does that by
 * showing and hiding the parts, then sizing the backs, then placing the labels. That order
 * matters, because a label's place is worked out from the current size of a back. The normal look
 * leads: the shadow follows its back, and the style decides whether the selected look shares its
 * sizes and label place.
 */
#include "ui/widgets/tabs/sl_select_tab_item_new.h"

#include "base/numbers/rounding.h"
#include "base/properties/properties_builder.h"
#include "ui/pictures/sl_ui_maker_base_fun.h"

namespace ui {

namespace {

constexpr const char* kFormat = "selectTab";  // of labels that name none
enum TextLayout { kCentred, kLeft, kRight };

// The selected look with what it takes over from the normal one.
Value SelectedLook(const Value& normal, const Value& selected, bool sameSize) {
  // A clone, so that what is filled in below doesn't end up in the caller's data.
  Value look = selected.isRecord() ? selected.Clone() : Value::Record();
  for (const char* key : {"label", "format", "className"}) {
    if (look[key].isNothing()) look.Set(key, normal[key]);
  }
  // With `sameSize` these replace even sizes that the selected look names: a normal width of 80
  // and a selected one of 100 give 80.
  for (const char* key : {"width", "height", "unWidth", "unHeight"}) {
    if (sameSize) look.Set(key, normal[key]);
  }
  return look;
}

}  // namespace

void SLSelectTabItemNew::Init(Arguments arguments) {
  if (!InitBase()) return;
  const Value &normal = arguments[0], &selected = arguments[1];
  style_ = {.selectChangeType = arguments[2].toInt(),
            .backAutosize = arguments[3].toBool(),
            .wordSpace = arguments[4].intOr(10),
            .backSamesize = arguments[5].boolOr(true),
            .textSamePos = arguments[6].boolOr(true)};
  textLayout_ = normal["textlayout"].toInt();

  normal_ = MakeLook(normal, arguments[7].toBool());
  selected_ = MakeLook(SelectedLook(normal, selected, style_.backSamesize), arguments[7].toBool());
  // A label 60 wide with a `wordSpace` of 10 gives a back of 80.
  if (style_.backAutosize) {
    normal_.back->SetWidth(normal_.label->width() + 2 * style_.wordSpace);
    if (style_.backSamesize) selected_.back->SetWidth(normal_.back->width());
  }
  // Filled in after the automatic width is set, so that Resize can return to these sizes once the
  // "un…" ones have been applied.
  if (!normal_.width) normal_.width = normal_.back->width();
  if (!normal_.height) normal_.height = normal_.back->height();
  PlaceLabels();
  InitShadow();
}

SLSelectTabItemNew::Look SLSelectTabItemNew::MakeLook(const Value& cfg, bool devFont) {
  Look look;
  look.width = cfg["width"].number();
  look.height = cfg["height"].number();
  look.unWidth = cfg["unWidth"].number();
  look.unHeight = cfg["unHeight"].number();
  look.textSpace = cfg["textSpace"].numberOr(0);

  look.back = maker_.fun.GetItemFromPool<SLScrollGridItem>(CLASSPATH_SCROLLGRID);
  look.back->Init({cfg["className"]});
  look.back->name = cfg["className"].textOr("");
  if (look.width) look.back->SetWidth(*look.width);
  if (look.height) look.back->SetHeight(*look.height);
  look.back->SetAlpha(cfg["alpha"].numberOr(1));
  Add(look.back);

  look.label = maker_.fun.GetItemFromPool<SLTextfield>(CLASSPATH_TEXTFIELD);
  look.label->Init({});
  // Switched on before the text is set, because rendering looks for a picture of the text only
  // with this on.
  look.label->textToImage = true;
  look.label->SetAllUseDevFont(devFont);
  look.label->TakeFormat(cfg["format"].isNothing() ? Value(kFormat) : cfg["format"]);
  look.label->SetText(cfg["label"].textOr(""));
  look.label->SetTextFilters(cfg["filter"]);
  Add(look.label);
  return look;
}

void SLSelectTabItemNew::SetTabSelectState(bool selected) {
  if (!running()) return;
  normal_.label->SetVisible(!selected);
  selected_.label->SetVisible(selected);
  selected_.back->SetVisible(selected);
  if (style_.selectChangeType == 0) normal_.back->SetVisible(!selected);
  Resize(selected);
  PlaceLabels();
}

void SLSelectTabItemNew::Resize(bool selected) {
  const auto fit = [](const Look& look, std::optional<double> width, std::optional<double> height) {
    if (width) look.back->SetWidth(*width);
    if (height) look.back->SetHeight(*height);
  };
  if (selected) {
    const double width = style_.backAutosize ? normal_.label->width() + 2 * style_.wordSpace
                                             : normal_.width.value_or(0);
    fit(normal_, width, normal_.height);
    // While `selected_.width` is empty, `fit` leaves the selected back as wide as it is.
    const bool same = style_.backSamesize && selected_.width;
    fit(selected_, same ? width : selected_.width, selected_.height);
  } else {
    fit(normal_, normal_.unWidth, normal_.unHeight);
    fit(selected_, selected_.unWidth, selected_.unHeight);
  }
  SetShadowSize(base::Cut(normal_.back->width()), base::Cut(normal_.back->height()));
  SetShadowPos(0, 0);
}

// With `textSamePos` both labels get the x and y reckoned for the normal one, even if their widths
// differ.
void SLSelectTabItemNew::PlaceLabels() {
  for (const Look* look : {&normal_, &selected_}) {
    const Look& on = style_.textSamePos ? normal_ : *look;
    look->label->SetX(LabelX(on));
    look->label->SetY(base::Half(on.back->height() - on.label->height()));
    look->label->Snap();
  }
}

// In a back 100 wide, a label of 40 leaves a room of 60: centred it stands at 30, and with a
// `textSpace` of 8 it stands at 8 on the left or 52 on the right. An unknown layout leaves x as it
// was.
double SLSelectTabItemNew::LabelX(const Look& look) const {
  const double room = look.back->width() - look.label->width();
  switch (textLayout_) {
    case kCentred:
      return base::Half(room);
    case kLeft:
      return look.textSpace;
    case kRight:
      return room - look.textSpace;
    default:
      return look.label->x();
  }
}

void SLSelectTabItemNew::Dispose() {
  for (const Look* look : {&normal_, &selected_}) {
    GiveBack(look->back);
    GiveBack(look->label);
  }
  normal_ = selected_ = {};
  SLGlowBase::Dispose();
}

const base::PropertyTable& SLSelectTabItemNew::Properties() {
  static const base::PropertyTable table =
      base::PropertyTable::Of<SLSelectTabItemNew>("SLSelectTabItemNew", &SLGlowBase::Properties())
          .Bool<nullptr, &SLSelectTabItemNew::SetTabSelectState>("tabSelectState");
  return table;
}

}  // namespace ui
