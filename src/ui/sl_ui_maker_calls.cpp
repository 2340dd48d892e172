/*
 * Gives a wide range of the maker's calls bodies that touch nothing: arguments are dropped
 * unnamed, and no service or member is read or changed. Calls with a result give an empty value of
 * its type: 0, false, null, an empty string, an empty optional. So a caller learns from the result
 * alone that there is nothing to work with, and has to test it before going on. No call here
 * depends on another, so their order does not matter.
 */
#include "ui/sl_ui_maker.h"

// What the services do not do yet.

namespace ui {

// Returns at once, and neither keeps nor calls the callback for `built`. Code that goes on only
// from that callback does not go on through this body.
void SLUIMaker::MakeUIByLoadConfig(Text, Text, const Ref<Container>&, const TouchFun&,
                                   const base::Weak<base::Host>&, const base::Callback<>&, bool) {}
void SLUIMaker::MakeSLUIByConfig(Text, const Value&, const Ref<Container>&, const Value&,
                                 const TouchFun&, const base::Weak<base::Host>&, Text) {}
void SLUIMaker::MakeSLUIItemByCfg(Text, const Value&, const Ref<Container>&) {}
void SLUIMaker::RegistAScript(Text, const Value&) {}
// The braces make an int of 0. As 1 is the state for built and shown, a caller that compares with
// 1 takes the module as not standing.
int SLUIMaker::GetModuleState(Text) const { return {}; }
// A plain pointer without ownership. Null is the answer for no description, so test it before
// reading a field.
const SLUIConfigManager::Entry* SLUIMaker::GetModuleConfig(Text) const { return nullptr; }
void SLUIMaker::ResetItemShow(Text, const Value&) {}
void SLUIMaker::RefreshSLUI(Text, const Value&) {}
void SLUIMaker::ResetItemSrcTexture(Text, Text, const Ref<Texture>&, bool) {}
void SLUIMaker::ResetAddItemSrc(Text, Text, const Ref<platform::draw2d::Bitmap>&, bool) {}
void SLUIMaker::ResetAddItemTexture(Text, Text, const Ref<base::Bytes>&, bool, double,
                                    const std::optional<Rect>&) {}
// The typed form in the class asks this one first and converts what it gets, so both start from
// the same empty reference.
Ref<Node> SLUIMaker::GetItemByKey(Text, Text) const { return {}; }
Value SLUIMaker::GetItemAttri(Text, Text, std::initializer_list<Text>) const { return {}; }
Value SLUIMaker::CallItemFun(Text, Text, Text, std::initializer_list<Value>) { return {}; }
std::string SLUIMaker::GetModuleInputTextVal(Text, Text) const { return {}; }
Value SLUIMaker::GetModuleSenderFun(Text, const Value&) const { return {}; }
Ref<Container> SLUIMaker::GetModuleParent(Text) const { return {}; }
// A rectangle has no way to say that there is no item. The two calls below can say so, as they
// give an empty optional.
Rect SLUIMaker::GetItemArea(Text, Text, int, bool) const { return {}; }
std::optional<Rect> SLUIMaker::GetModuleArea(Text) const { return {}; }
std::optional<Rect> SLUIMaker::GetModuleParentArea(Text) const { return {}; }
void SLUIMaker::ShowSLModuleUI(Text, const Value&) {}
void SLUIMaker::HideSLModuleUI(Text, const Value&) {}
void SLUIMaker::ReleaseSLModuleUI(Text, bool) {}
void SLUIMaker::ReleaseDisplayContainer(const Ref<Container>&) {}
void SLUIMaker::ReleaseAllModule() {}
void SLUIMaker::AddItemToModule(Text, const Ref<Node>&, const Value&, Text) {}
void SLUIMaker::RemoveItemFromModule(Text, Text) {}
void SLUIMaker::ResetClickCallback(Text, const TouchFun&) {}
void SLUIMaker::ResetModuleEvtPow(Text, int, bool) {}
void SLUIMaker::SetModuleClick(Text, bool) {}
void SLUIMaker::SetItemClickState(Text, Text, bool) {}
void SLUIMaker::SetAllClickState(bool, std::string) {}
// The key that comes back is empty, also when the caller hands in one of its own.
std::string SLUIMaker::SetContainClickCall(const Rect&, const base::Callback<const Value&>&,
                                           std::string, const Value&, bool, int) {
  return {};
}
void SLUIMaker::RemoveClickCall(Text) {}
void SLUIMaker::SetClickCallState(Text, bool) {}
bool SLUIMaker::GetClickCallState(Text) const { return {}; }
void SLUIMaker::RemoveRegistEvent(Text) {}
void SLUIMaker::SetEventsState(bool, bool, bool) {}
void SLUIMaker::DispatchItemEvent() {}
Ref<Widget> SLUIMaker::GetModuleScrollItem(Text, Text) const { return {}; }
Ref<Container> SLUIMaker::GetModuleScroll(Text, Text) const { return {}; }
void SLUIMaker::ResetScrollShowSize(Text, Text, double, double) {}
void SLUIMaker::ResetScrollItemSize(Text, Text, double, double) {}
void SLUIMaker::SetScrollState(Text, Text, bool) {}
void SLUIMaker::ResetScrollGlobalPos(Text, Text) {}
void SLUIMaker::SetCloseButVisible(Text, bool, const Ref<Container>&) {}
void SLUIMaker::SetCloseButtonPos(Text, double, double) {}
void SLUIMaker::SwapChildren(Text, Text, Text) {}
void SLUIMaker::TieModule(Text, Text) {}
void SLUIMaker::RemoveTieModule(Text, Text) {}
bool SLUIMaker::SetItemToSelect(Text, Text, int, Text, Text) { return {}; }
void SLUIMaker::SetItemsToSelectTab(Text, Text, const Value&) {}
std::string SLUIMaker::AddContainBack(const Ref<Container>&, std::uint32_t, double, double,
                                      std::string, double) {
  return {};
}
void SLUIMaker::RemoveContainBack(Text) {}
std::optional<platform::draw2d::TextFormat> SLUIMaker::GetTextformat(const Value&) const {
  return {};
}
// An empty key is the sign that nothing moves. This holds for all five tween calls here.
std::string SLUIMaker::ShowItemTween(Text, Text, const Value&) { return {}; }
std::string SLUIMaker::HideItemTween(Text, Text, const Value&) { return {}; }
std::string SLUIMaker::MoveModuleItemTween(Text, Text, const Value&) { return {}; }
std::string SLUIMaker::MoveTargetItemTween(const Ref<Node>&, const Value&) { return {}; }
std::string SLUIMaker::MaskMoveItem(const Ref<Node>&, const Value&) { return {}; }

}  // namespace ui
