// Message boxes in all their forms: each is answered, and the next one comes.
//
//   showroom messages            the boxes of the user interface, from the first one on
//   showroom messages 3          from the fourth one on
//   showroom messages 1 plain    the box that needs no user interface
#include "core/screen_state.h"
#include "showroom/shell/shell_page.h"

namespace showroom {
namespace {

using core::Message;

class Messages : public ShellPage {
 public:
  using ShellPage::ShellPage;

 private:
  void Enter() override {
    if (!words().empty()) next_ = int(base::ParseInt(words()[0]));
    if (words().size() > 1) game.SetState(core::STATE_IDLE);
    ShowNext();
  }
  void ShowNext() {
    const std::vector<Message> all = {
        {.info = "今晚十点修水管，十分钟就好。"},
        {.info = "打开箱子，里面有两百金币、一杯奶茶，还有邻居写的一张小小的纸条。"},
        {.info = "要离开安全屋吗？", .title = "出门", .btns = {{"确定", "取消"}}},
        {.info = "第一行\n第二行\n第三行，比别的行长得多，所以它会折到下一行去。\n第四行\n第五行\n"
                 "第六行",
         .title = "长消息"},
        {.info = "晚饭吃什么？",
         .title = "点菜",
         .btns = {{"开吃", "不饿"}},
         .options = {{"牛肉面", "小笼包", "糖葫芦"}},
         .defOption = 1},
        {.info = "给这只猫起个名字。", .btns = {{"确定", "取消"}}, .input = "|"},
        {.info = "点旁边就会关上。", .btns = std::vector<std::string>()},
    };
    Message message = all[std::size_t(next_++) % all.size()];
    message.callBackFun = {this, [this](const core::MsgAnswer& answer) {
                             if (answer.button != -2) ShowNext();
                           }};
    game.AddMsg(std::move(message));
  }

  int next_ = 0;
};

const Page page("messages", "Message boxes in all their forms, one after another",
                [](platform::app::Application& app) { return OpenGamePage<Messages>(app); });

}  // namespace
}  // namespace showroom
