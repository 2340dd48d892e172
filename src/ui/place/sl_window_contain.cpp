#include "ui/place/sl_window_contain.h"

namespace ui {

void SLWindowContain::Init(std::string_view module, const base::Value&) { name = module; }

void SLWindowContain::ShowBack(double) {}

void SLWindowContain::HideBack(double) {}

}  // namespace ui
