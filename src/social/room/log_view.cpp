#include "social/room/log_view.h"

#include "platform/draw2d/tree/frame_clip.h"
#include "platform/draw2d/tree/quad.h"

namespace social {

using platform::draw2d::Paragraph;

namespace {

constexpr double kMargin = 10;  // round the lines
constexpr char kVoice[] = "soundPlayMv";

}  // namespace

LogView::LogView(core::Ground& ground, ChatRoomRecord& record, double width, double height,
                 platform::draw2d::TextFormat format)
    : record_(record),
      width_(width),
      height_(height),
      flow_(base::MakeRef<platform::draw2d::TextFlow>(ground.library, width - 2 * kMargin,
                                                      std::move(format))),
      area_(base::MakeRef<ui::IOSScrollArea>(ground.app)) {
  // A finger may also drag where no text is.
  const auto back = base::MakeRef<platform::draw2d::Quad>(width, height);
  back->SetAlpha(0);
  Container::Add(back);
  flow_->SetPosition(kMargin, kMargin / 2);
  flow_->tapped = {this, &LogView::OnTap};
  Container::Add(flow_);
  Container::Add(area_);
  area_->SetWidth(width);
  area_->SetHeight(height);
  area_->SetItem(flow_);
}

void LogView::Append(ChatLine& line) {
  Add(line);
  ScrollToEnd();
}

void LogView::Show(const std::deque<base::Ref<ChatLine>>& lines) {
  flow_->Clear();
  for (const auto& line : lines) Add(*line);
  ScrollToEnd();
}

void LogView::Add(ChatLine& line) {
  auto paragraph = line.paragraph.as<Paragraph>();
  if (!paragraph) {
    paragraph = flow_->Make(line.markup);
    for (const auto& picture : paragraph->pictures()) {
      const auto clip = picture.as<platform::draw2d::FrameClip>();
      if (clip && picture->name == kVoice) clip->Stop();  // it moves only while it is heard
    }
    line.paragraph = paragraph;
  }
  flow_->Append(paragraph);
}

void LogView::ScrollToEnd() {
  const double height = flow_->textHeight() + kMargin;
  area_->setItemSize(0, 0, width_, std::max(height, height_) + 1);
  if (height > height_) area_->SetItemScrolY(height_ - height);
}

void LogView::OnTap(const Paragraph::Hit& hit) {
  if (!hit.link.empty()) record_.OnLink(hit.link, hit.picture);
}

}  // namespace social
