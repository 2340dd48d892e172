// every_type.h
// A description with one item of every type.
#pragma once

namespace showroom {

// An object with "mainConfig" and "childConfig", where the lists of other pages are bare arrays.
// Mostly a small grey caption names the type of the item below it. Several parts are tied by name
// and must be renamed together: the tabs' "tieItem" with "heroes" and "things", which share one
// place, and the timer and frame items with the text "clock" in the module "showroom". Callbacks
// such as "TabCall" and the format "button" are names too, which whoever builds this has to
// provide. The five rows of "list" reach past y = 264 in a window 196 high, so there is something
// to scroll.
inline constexpr const char* kEveryType = R"json({
  "mainConfig": {"pow": 1, "backColor": 2148801325},
  "childConfig": [
    {"type": "draw", "className": "back_warning_all", "x": 18, "y": 16, "width": 1100, "height": 608},

    {"type": "text", "text": "text", "x": 46, "y": 32, "format": [["size", 32], ["bold", true], ["color", "0xFFF3DC"]]},
    {"type": "text", "text": "draw", "x": 46, "y": 84, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "draw", "className": "cat_peek", "x": 46, "y": 108},

    {"type": "text", "text": "add", "x": 316, "y": 84, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "add", "key": "add", "className": "medal1", "x": 316, "y": 112, "event": 1},
    {"type": "add", "key": "turned", "className": "medal2", "x": 466, "y": 112, "rotation": 30, "event": 1},

    {"type": "text", "text": "dytext", "x": 586, "y": 84, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "dytext", "key": "dytext", "text": "灯还亮着，<font color='#FFB545'>回来就好</font>。", "allUseDevFont": true,
     "fontSize": 24, "color": "0xFFF3DC", "x": 586, "y": 120, "event": 1},

    {"type": "text", "text": "changeText", "x": 856, "y": 84, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "changeText", "key": "changeText", "time": 2, "moveSpeed": 0.3, "layout": -1, "x": 856, "y": 116, "textCfg": [
      {"text": "牛肉面", "format": "button"}, {"text": "珍珠奶茶", "format": "button"}, {"text": "小笼包", "format": "button"}]},

    {"type": "text", "text": "button", "x": 46, "y": 232, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "button", "key": "button", "label": "出发", "upState": "red", "x": 46, "y": 260},

    {"type": "text", "text": "inputText", "x": 316, "y": 232, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "draw", "className": "field_all", "x": 316, "y": 260, "width": 230, "height": 56},
    {"type": "inputText", "key": "inputText", "x": 332, "y": 268, "width": 198, "height": 40, "inputTip": "写点什么",
     "inputFormat": [["size", 24], ["color", "0xA89F8C"]], "format": [["size", 24], ["color", "0x141B2D"]], "inputChangeCall": "InputChangeCall"},

    {"type": "text", "text": "selectTab, with what is tied to each tab", "x": 586, "y": 232, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "selectTab", "key": "selectTab", "x": 586, "y": 260, "tabSpace": 2, "callbackFun": "TabCall", "tabConfig": [
      {"key": "hero", "normalLabel": "英雄", "normalFormat": "button", "selectFormat": "button", "normalState": "tab_off_180", "selectState": "tab_on_180"},
      {"key": "bag", "normalLabel": "背包", "normalFormat": "button", "selectFormat": "button", "normalState": "tab_off_180", "selectState": "tab_on_180"}],
     "tieItem": [{"index": 0, "key": "heroes"}, {"index": 1, "key": "things"}]},
    {"type": "add", "key": "heroes", "className": "btn_COLLECT_BTN", "x": 966, "y": 240},
    {"type": "add", "key": "things", "className": "btn_BAG_BTN", "x": 966, "y": 240},

    {"type": "text", "text": "turnPage", "x": 46, "y": 344, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "turnPage", "key": "turnPage", "x": 46, "y": 376, "preState": "btn_jian", "nextState": "btn_jia", "nowPage": 0, "maxPage": 5,
     "needLoop": true, "callbackFun": "PageCall", "format": "button"},

    {"type": "text", "text": "frameClip", "x": 316, "y": 344, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "frameClip", "key": "frameClip", "x": 316, "y": 368, "srcURL": "res/library/CProgress_Zhuang.png",
     "rect": {"x": 0, "y": 0, "width": 96, "height": 96}, "fps": 10, "readyStart": true, "callFun": "FramesReady"},

    {"type": "text", "text": "combobox", "x": 46, "y": 480, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "combobox", "key": "combobox", "x": 46, "y": 508, "inputChangeCall": "InputChangeCall", "deleteItemCall": "DeleteItemCall", "config": {
      "maxShow": 2, "layout": 1, "format": [["size", 24], ["color", "0x141B2D"]], "inputInfo": "请输入",
      "inputBack": {"className": "field_all", "width": 280, "height": 56}, "input": {"width": 190},
      "selectArrow": {"className": "arrow_down_40"}, "selectBack": {"className": "field_all", "width": 280, "height": 120},
      "selectGroup": {"x": 20, "jiange": 14, "scroll": true, "showW": 240, "showH": 90}, "deleteIcon": {"className": "delete_32"}}},

    {"type": "text", "text": "scrollBar", "x": 386, "y": 480, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "scrollBar", "key": "scrollBar", "x": 386, "y": 520, "config": {"direction": 1, "min": 0, "max": 100, "value": 30,
      "largeChange": 20, "smallChange": 5, "scrollCall": "ScrollCall",
      "scrollBack": {"className": "CPublic_scroll_back", "width": 170, "height": 12},
      "scrollBlock": {"className": "CPublic_scroll_block", "y": -9, "height": 30}}},

    {"type": "text", "text": "child, scrolled", "x": 586, "y": 344, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "draw", "className": "back_black_all", "x": 586, "y": 368, "width": 290, "height": 220},
    {"type": "child", "key": "list", "x": 598, "y": 380, "scroll": 1, "scrollCfg": {"showW": 266, "showH": 196, "endCall": "ListEnds"}, "childCfgC": [
      {"type": "button", "key": "row1", "label": "一", "upState": "blue", "y": 0, "backW": 256},
      {"type": "button", "key": "row2", "label": "二", "upState": "green", "y": 66, "backW": 256},
      {"type": "button", "key": "row3", "label": "三", "upState": "pink", "y": 132, "backW": 256},
      {"type": "button", "key": "row4", "label": "四", "upState": "grey", "y": 198, "backW": 256},
      {"type": "button", "key": "row5", "label": "五", "upState": "red", "y": 264, "backW": 256}]},

    {"type": "text", "text": "custom", "x": 906, "y": 344, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "custom", "key": "custom", "className": "Lantern", "param": ["0xFFB545"], "x": 946, "y": 408, "event": 1},

    {"type": "text", "text": "timer, frame, aScript", "x": 906, "y": 480, "format": [["size", 16], ["color", "0x8FA3C8"]]},
    {"type": "dytext", "key": "clock", "text": "滴答", "allUseDevFont": true, "fontSize": 32, "color": "0xFFF3DC", "x": 906, "y": 512},
    {"type": "timer", "delay": 1000, "time": 2000, "actArr": [
      {"type": "refreshUI", "moduleName": "showroom", "param": [{"key": "clock", "text": "滴"}]}]},
    {"type": "frame", "delay": 60, "frame": 60, "actArr": [
      {"type": "refreshUI", "moduleName": "showroom", "param": [{"key": "clock", "text": "滴答"}]}]},
    {"type": "aScript", "config": [{"type": "regist", "codeStr": "package { class Tick { var count = 0; } }", "className": "Tick",
      "doAction": [{"type": "setParam", "param": [{"name": "count", "value": 1}]}]}]}
  ]
})json";

}  // namespace showroom
