#include "social/comments/comments.h"

#include "base/codec/json.h"
#include "core/ground.h"
#include "device/device.h"
#include "stage/main_world_fun.h"

namespace social {

using base::MakeRef;
using base::Value;

Comments::Comments(ui::SLUIMaker& maker, stage::MainWorldFun& fights)
    : danMu(maker.game.ground, fights.world),
      captions(maker.game.ground, fights.world),
      maker_(maker),
      fights_(fights) {
  stage::StageDesk& desk = fights.desk;
  desk.openComments = [this](stage::GameCopyBase& stage) { Open(stage); };
  desk.closeComments = [this] { Close(); };
  desk.addTitles = [this](double progress) { danMu.addTitles(progress); };
  desk.addPlayerTitles = [this](const std::string& lines, int axis) {
    danMu.OpenExternalDanMu(lines, axis);
  };
  desk.caption = [this](const std::string& text) {
    if (const auto stage = fights_.currentGame()) captions.CreateTextEffect(stage->contain, text);
  };
  desk.writeComment = [this](stage::GameCopyBase& stage, std::function<void()> done) {
    Write(stage, std::move(done));
  };
}

Comments::~Comments() {
  stage::StageDesk& desk = fights_.desk;
  desk.openComments = {};
  desk.closeComments = {};
  desk.addTitles = {};
  desk.addPlayerTitles = {};
  desk.caption = {};
  desk.writeComment = {};
  Close();
}

void Comments::Open(stage::GameCopyBase& stage) {
  danMu.InitDanMu(stage.contain, stage.order);
  const std::string script = stage.config()["danmu"].textOr("");
  const std::string fonts = stage.config()["danmuFont"].textOr("");
  if (script.empty() || fonts.empty()) return;
  const auto list = maker_.game.ground.files.Read(fonts);
  danMu.OpenNativeDanMu(stage.configInfo()->LoadText(script), list ? list->view() : "");
}

void Comments::Close() {
  if (const auto panel = std::exchange(panel_, {})) panel->Close();
  captions.ReleaseTextEffect();
  danMu.CloseDanMu();
}

void Comments::Write(stage::GameCopyBase& stage, std::function<void()> done) {
  panel_ = MakeRef<sendDanMuMessage>(maker_, fights_.world, stage.order);
  panel_->clickCallback = [this, done = std::move(done)](const Value& comment) {
    OnWritten(comment, done);
  };
  panel_->Open();
}

void Comments::OnWritten(const Value& comment, const std::function<void()>& done) {
  const auto panel = std::exchange(panel_, {});
  if (!panel) return;
  panel->Close();
  done();
  if (!comment.isRecord()) return;
  danMu.addSingleTitle(comment);
  const Value request = Value::Record(
      {{"subtitle", base::WriteJson(comment).value_or("")}, {"size", comment["size"]}});
  constexpr int kComment = 2;
  if (fights_.desk.ask) fights_.desk.ask(kComment, request, {});
}

}  // namespace social
