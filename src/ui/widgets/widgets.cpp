/*
 * Ties widget classes to the class paths they are built by, then fills the game's two slots for
 * text entry. When the game asks for an input box, the slot passes the request to InputOverlay
 * along with the maker; the hide slot takes the same way.
 */
#include "ui/widgets/widgets.h"

#include "core/game_manager.h"
#include "ui/widgets/combobox/sl_combobox.h"
#include "ui/widgets/pictures/sl_frame_clip.h"
#include "ui/widgets/pictures/sl_scroll_grid_item.h"
#include "ui/widgets/scroll/sl_scroll_area.h"
#include "ui/widgets/scroll/sl_scroll_bar.h"
#include "ui/widgets/sl_button.h"
#include "ui/widgets/sl_turn_page.h"
#include "ui/widgets/tabs/sl_select_tab.h"
#include "ui/widgets/texts/sl_text_change_show.h"
#include "ui/widgets/texts/sl_textfield.h"
#include "ui/widgets/typing/sl_input_text_field.h"

namespace ui {

void RegisterWidgets(SLUIMaker& maker) {
  WidgetRegistry& widgets = maker.widgets;
  widgets.Register<SLScrollGridItem>(CLASSPATH_SCROLLGRID);
  widgets.Register<SLFrameClip>(CLASSPATH_FRAMECLIP);
  widgets.Register<SLTextfield>(CLASSPATH_TEXTFIELD);
  widgets.Register<SLInputTextField>(CLASSPATH_INPUTTEXT);
  widgets.Register<SLTextChangeShow>(CLASSPATH_TEXTCHANGE);
  widgets.Register<SLButton>(CLASSPATH_BUTTON);
  widgets.Register<SLScrollArea>(CLASSPATH_SCROLLAREA);
  widgets.Register<SLSelectTabItemNew>(CLASSPATH_SELECTTABITEM);
  widgets.Register<SLSelectTab>(CLASSPATH_SELECTTAB);
  widgets.Register<SLTurnPage>(CLASSPATH_TURNPAGE);
  widgets.Register<SLCombobox>(CLASSPATH_COMBOBOX);
  widgets.Register<SLScrollBar>(CLASSPATH_SCROlLBAR);

  // The slots belong to the game and may be called after the maker is gone, so they hold it weakly
  // and then do nothing. A strong reference here would keep the maker alive as long as the slots.
  const Weak<SLUIMaker> weak(&maker);
  maker.game.slots.ShowInputTextBox = [weak](const core::InputBox& box) {
    if (weak) InputOverlay::Show(*weak, box);
  };
  maker.game.slots.HideInputTextBox = [weak] {
    if (weak) InputOverlay::Hide(*weak);
  };
}

}  // namespace ui
