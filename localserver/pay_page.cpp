/*
 * Builds the HTML of the payment pages as strings and keeps no state. A page function first fills
 * its own part, with names, uids and refusal texts passed through Escaped, and Page then sets that
 * part into the common frame. The order page carries a form that posts the order's id to /pay; the
 * item's name and price come from the propsCon table of the world.
 */
#include "localserver/pay_page.h"

#include <fmt/format.h>

#include "base/text/text.h"
#include "localserver/world.h"

namespace localserver {
namespace {

using base::Value;

// This is a format string for fmt: braces of the style sheet have to be doubled, and the single {}
// near the end takes the content.
constexpr char kPage[] = R"(<!DOCTYPE html>
<html lang="zh"><head><meta charset="utf-8"><meta name="viewport" content="width=device-width">
<title>安全屋 · 获取钻石</title><style>
body {{ margin: 0; min-height: 100vh; display: flex; align-items: center; justify-content: center;
  background: #2B2949; color: #FFF3DC; font: 20px "Noto Sans CJK SC", sans-serif; text-align: center }}
main {{ width: 340px; margin: 20px; padding: 36px 28px 28px; background: #24365C;
  border: 6px solid #141B2D; border-radius: 20px }}
svg {{ width: 110px }}
h1 {{ margin: 12px 0 4px; font-size: 34px }}
p {{ margin: 8px 0; overflow-wrap: anywhere }}
.price {{ color: #FFB545; font-size: 44px; font-weight: bold }}
button {{ box-sizing: border-box; width: 100%; margin: 16px 0 8px; padding: 14px; font: inherit;
  font-size: 26px; font-weight: bold; color: #FFF3DC; background: #4C9C33; border: 5px solid #141B2D;
  border-radius: 14px; cursor: pointer }}
button:hover, button:focus {{ background: #3B8226 }}
small {{ color: #A9B4C8 }}
</style></head><body><main>
<svg viewBox="0 0 80 70" stroke="#141B2D" stroke-width="5" stroke-linejoin="round" aria-hidden="true"
 ><path fill="#2BC4B6" d="M18 5H62L76 25 40 65 4 25Z"/><path fill="#8FF0E2" stroke="none"
 d="M20 8H38L28 24H9Z"/></svg>
{}
</main></body></html>
)";

// Control characters below the space, line breaks and tabs among them, are dropped. The cast
// matters: where char is signed, the bytes of Chinese text would be negative and be dropped with
// them.
std::string Escaped(const std::string& text) {
  std::string safe;
  for (const char c : text) {
    switch (c) {
      case '&':
        safe += "&amp;";
        break;
      case '<':
        safe += "&lt;";
        break;
      case '>':
        safe += "&gt;";
        break;
      case '"':
        safe += "&quot;";
        break;
      case '\'':
        safe += "&#39;";
        break;
      default:
        if (static_cast<unsigned char>(c) >= ' ') safe += c;
    }
  }
  return base::CleanUtf8(safe);
}

// The content goes in as an argument, so braces inside it are not read as placeholders.
std::string Page(const std::string& content) { return fmt::format(kPage, content); }

const Value& ItemOf(const World& world, const Order& order) {
  return world.tables.Get("propsCon")[order.item];
}

}  // namespace

std::string OrderPage(const World& world, const Order& order, const std::string& server) {
  const Value& item = ItemOf(world, order);
  // The price shown is that of the whole order: 3 pieces at 6 each give 18.
  return Page(fmt::format(
      R"(<h1>{} × {}</h1><p>{} 颗钻石，给玩家 {}</p><p>{}</p><p class="price">¥{}</p>
<form method="post" action="/pay"><input type="hidden" name="order" value="{}">
<button>付款</button></form><small>这里用的是游戏币，不收真钱。</small>)",
      order.number, Escaped(item["name"].textOr("")), order.number * DiamondsOf(item),
      Escaped(order.uid), Escaped(server), Value(order.number * item["price"].toNumber()).toText(),
      order.id));
}

std::string PaidPage(const World& world, const Order& order) {
  return Page(fmt::format("<h1>付好了</h1><p>{} 颗钻石到手，回到游戏里看看吧。</p>",
                          order.number * DiamondsOf(ItemOf(world, order))));
}

std::string RefusalPage(const std::string& text) {
  return Page("<h1>没有付款</h1><p>" + Escaped(text) + "</p>");
}

}  // namespace localserver
