// pop_up_items.h
// A message as a description of items: the panel with its head and bubble, a title, a text or a
// picture, options to choose from, a line to type in, up to two buttons, and what the caller adds.
#pragma once

#include "core/msg_item.h"
#include "ui/sl_ui_maker.h"

namespace shell {

// Nothing to press, to choose or to type: a tap anywhere closes it.
bool OnlyTells(const core::Message& message);

// The size of letters at which a title fits into its bubble.
double TitleSize(const std::string& title);

// Titles, texts and captions that are the name of a picture (or whose digest is one) are shown as
// that picture.
base::Value PopUpItems(ui::SLUIMaker& maker, const core::Message& message);
// The window in which they stand.
base::Value PopUpSettings();

}  // namespace shell
