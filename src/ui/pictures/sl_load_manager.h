// sl_load_manager.h
// Pictures by address: one texture for each, however many show it. Some time after its last user
// has given it back, it is freed.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "net/loads/load_class.h"
#include "ui/widget.h"

namespace ui {

class SLLoadManager : public base::Counted {
 public:
  explicit SLLoadManager(SLUIMaker& maker) : maker_(maker) {}

  // The texture, and why there is none: "" when all is well. May come inside the call. Nothing, or
  // a failure, gives a transparent picture.
  using Answer = base::Callback<const Ref<Texture>&, const std::string&>;

  // Each use is to be given back once, also one whose picture has not come yet.
  void LoadPic(const std::string& url, const Answer& answer, const std::string& pngFormat = "bgra");
  void BackPic(const std::string& url);
  void dispose();

 private:
  static constexpr int kSweepFrames = 900;
  static constexpr int kSweeps = 3;  // so many must find a picture without users

  struct Picture {
    int number = 0;  // of the load: a later one of the same address is another one
    int used = 0, clear = 0;
    Ref<Texture> texture;  // null while it is loaded
    std::vector<Answer> waiting;
  };
  void Load(const std::string& url, int number);
  void Finish(const std::string& url, int number, const net::LoadEntry& loaded);
  void Sweep();

  SLUIMaker& maker_;
  std::map<std::string, Picture, std::less<>> pictures_;
  int loads_ = 0;
  base::Scope sweep_;  // while there are pictures
};

}  // namespace ui
