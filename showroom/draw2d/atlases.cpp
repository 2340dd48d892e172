// The pictures of the screens, sheet by sheet, and the title screen made of them:
//
//   showroom atlas            every sheet; a tap shows the next one
//   showroom atlas hub        one sheet
#include <fmt/format.h>

#include <algorithm>

#include "platform/draw2d/text/text_field.h"
#include "platform/draw2d/texture/atlas.h"
#include "platform/draw2d/tree/image.h"
#include "platform/draw2d/tree/touch.h"
#include "platform/storage/files.h"
#include "showroom/sheet.h"

namespace showroom {
namespace {

using namespace platform::draw2d;

// Lies within the page of 1136 x 640: 20 remain on the left and right, 12 below, and the title has
// the space above.
constexpr Rect kBoard{20, 56, 1096, 572};

// Walks down the folders and collects paths without their ending. `path` must end with a slash, as
// the names of folders from `List` do. "res/a/hub.xml" gives "res/a/hub", but only when
// "res/a/hub.atf" is there too. `word` may stand anywhere in the path, folders included, and an
// empty one fits every sheet.
void FindSheets(const platform::storage::Folder& folder, const std::string& path,
                const std::string& word, std::vector<std::string>& sheets) {
  for (const std::string& name : folder.List(path)) {
    const std::string file = path + name;
    if (name.ends_with('/')) FindSheets(folder, file, word, sheets);
    const std::string sheet = file.substr(0, file.rfind('.'));
    if (name.ends_with(".xml") && sheet.find(word) != sheet.npos && folder.Exists(sheet + ".atf")) {
      sheets.push_back(sheet);
    }
  }
}

class AtlasPage : public Sheet {
 public:
  explicit AtlasPage(platform::app::Application& app) : Sheet(app), files_(app.time) {
    const auto& words = app.device.facts.arguments;
    FindSheets(files_.application(), "res/", words.empty() ? "" : words[0], sheets_);
    // From here on `sheets_` has at least one entry, which the index in `Show` and the remainder
    // in `OnTouch` rely on.
    if (sheets_.empty()) throw std::runtime_error("no such sheet in the built content");
    scope.Own(stage->root->Listen(event::kTouch, {this, &AtlasPage::OnTouch}));
    Show();
  }

 private:
  void OnTouch(base::Event& event) {
    // One tap brings several events; only the lifted finger counts, or a single tap would skip
    // sheets.
    if (TouchEvent::Of(event).touches.front().phase != TouchPhase::Ended) return;
    shown_ = (shown_ + 1) % sheets_.size();
    Show();
  }

  void Show() {
    // The last sheet's pictures must go first, or the new ones would be laid over them.
    paper->DisposeAll();
    Panel({0, 0, 1136, 640}, 0x243559);
    const auto atlas = OpenAtlas(files_, sheets_[shown_]);
    Title(20, 16,
          fmt::format("{}: {} pictures on {:.0f} x {:.0f}", sheets_[shown_], atlas->count(),
                      atlas->texture()->width(), atlas->texture()->height()));
    Panel(kBoard, 0x3E5C93);
    // Row by row, the highest first, as large as they all fit.
    std::vector<Ref<Texture>> pictures;
    for (const std::string& name : atlas->List()) pictures.push_back(atlas->Get(name));
    // A row is as high as its highest picture, so similar heights side by side waste little room.
    // Equal ones keep the order of the atlas.
    std::stable_sort(pictures.begin(), pictures.end(), [](const auto& one, const auto& other) {
      return one->height() > other->height();
    });
    // Pictures are never enlarged. The rows are first measured without adding anything, at 1,
    // 0.97, 0.9409 and so on, until they fit the board.
    double scale = 1;
    while (Lay(pictures, scale, false) > kBoard.height) scale *= 0.97;
    // The same scale gives the same rows as the last measurement, this time with images.
    Lay(pictures, scale, true);
  }

  // The height that the rows need.
  double Lay(const std::vector<Ref<Texture>>& pictures, double scale, bool add) {
    constexpr double kGap = 6;
    double x = kGap, y = kGap, row = 0;
    for (const auto& texture : pictures) {
      const double width = texture->width() * scale, height = texture->height() * scale;
      // At x = 1000 a picture 100 wide would need 1106 of the 1096, so it begins a new row at x =
      // 6, below the highest picture of the last one.
      if (x + width + kGap > kBoard.width) x = kGap, y += row + kGap, row = 0;
      if (add) {
        const auto image = MakeRef<Image>(texture);
        image->SetScale(scale);
        Add(image, kBoard.x + x, kBoard.y + y);
      }
      x += width + kGap;
      row = std::max(row, height);
    }
    // Counts the unfinished last row and a gap below it.
    return y + row + kGap;
  }

  platform::storage::Files files_;
  std::vector<std::string> sheets_;
  std::size_t shown_ = 0;
};

class TitlePage : public Sheet {
 public:
  explicit TitlePage(platform::app::Application& app) : Sheet(app) {
    const auto atlas = OpenAtlas(platform::storage::Files(app.time), "res/nomalRes/loginTitles/tu");
    // 0.8875, from a width of 1280 to the page's 1136. It applies to the pictures only; the
    // positions below are already in units of the page.
    constexpr double kScale = 1136.0 / 1280;
    const struct {
      const char* name;
      double x, y, scale;
    } kPieces[] = {
        {"jiazai", -130, -16, 1},          {"logo", 27, 18, kScale},
        {"logo2", 332, 99, kScale * 0.95}, {"快速开始1", 382, 322, kScale},
        {"我的账号1", 382, 472, kScale},   {"oru", 988, 584, kScale},
    };
    // Pieces are added in the order of the list, beginning with "jiazai", which starts beyond the
    // left and upper edge.
    for (const auto& [name, x, y, scale] : kPieces) {
      const auto image = MakeRef<Image>(atlas->Get(name));
      image->SetScale(scale);
      Add(image, x, y);
    }
  }
};

const Page atlas("atlas", "The pictures of the screens, sheet by sheet",
                 [](platform::app::Application& app) { return MakeRef<AtlasPage>(app); });
const Page title("title", "The title screen",
                 [](platform::app::Application& app) { return MakeRef<TitlePage>(app); });

}  // namespace
}  // namespace showroom
