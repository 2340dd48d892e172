// head_picture.h
// The face of the hero on show, with his level. Another one fades in when the old one has gone.
#pragma once

#include "hub/overlay/board.h"

namespace hub {

class HeadPicture : public Container {
 public:
  explicit HeadPicture(Board& board);

  // `state` 0: he sleeps, and has no level yet.
  void refreshHead(const std::string& url, int level, int state);
  void refreshLevel(int level);

  void Dispose() override;

 private:
  void Load();
  void Show(const Ref<Texture>& picture);
  void ShowLevel();
  void Fade(double alpha, base::Callback<> done);

  Board& board_;
  std::string url_;
  int level_ = 0, state_ = 0;
  const Ref<Image> picture_ = MakeRef<Image>();
  const Ref<TextField> txt_;
  base::Handle<> fade_;
};

}  // namespace hub
