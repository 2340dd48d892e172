#include "ui/widgets/widgets.h"

#include "ui/widgets/pictures/sl_scroll_grid_item.h"
#include "ui/widgets/sl_button.h"
#include "ui/widgets/texts/sl_textfield.h"

namespace ui {

void RegisterWidgets(SLUIMaker& maker) {
  WidgetRegistry& widgets = maker.widgets;
  widgets.Register<SLScrollGridItem>(CLASSPATH_SCROLLGRID);
  widgets.Register<SLTextfield>(CLASSPATH_TEXTFIELD);
  widgets.Register<SLButton>(CLASSPATH_BUTTON);
}

}  // namespace ui
