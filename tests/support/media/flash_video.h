// flash_video.h
// A video made on the spot: once a second it flashes, and a beep is heard with it. The picture is
// dark else and grows brighter from left to right as the second goes by.
#pragma once

#include <cmath>
#include <numbers>

#include "base/text/bytes.h"
#include "platform/draw2d/texture/picture.h"

// Writes the container front to back in one buffer, with each part's length filled in once the
// part is complete. Picture and sound both count from the start and share `kFlashMs`, which keeps
// flash and beep together. `rate` must be above zero, as it is a divisor throughout.
struct FlashVideo {
  int width = 320, height = 180;
  int rate = 30;  // pictures a second
  int pictures = 90;
  bool sound = true;

  static constexpr double kFlashMs = 100;
  static constexpr int kSoundRate = 44'100;

  // An AVI file of JPEG pictures and plain sound.
  base::Ref<base::Bytes> File() const {
    auto file = base::MakeRef<base::Bytes>();
    // Stays open to the end of the method. Its length and that of `movi` are filled in as the
    // locals go, after the return value is made; this works because the returned reference holds
    // the same bytes.
    const Chunk riff(*file, "RIFF", "AVI ");
    {
      const Chunk head(*file, "LIST", "hdrl");
      WriteHead(*file);
      WritePicturesHead(*file);
      if (sound) WriteSoundHead(*file);
    }
    const Chunk content(*file, "LIST", "movi");
    std::vector<base::Ref<base::Bytes>> second;  // all seconds look alike
    for (int i = 0; i < pictures; ++i) {
      // Encodes only the first second, then repeats it: at 30 pictures a second, picture 31 reuses
      // entry 1. This holds as long as `Picture` depends on nothing but `number % rate`.
      if (int(second.size()) < rate) second.push_back(EncodeJpeg(*Picture(i), 80));
      {
        const Chunk picture(*file, "00dc");
        file->Write(second[std::size_t(i % rate)]->view());
      }
      if (sound) WriteSound(*file, i);
    }
    return file;
  }

 private:
  using Bytes = base::Bytes;

  // Writes its own length when it ends.
  class Chunk {
   public:
    // Leaves four bytes for the length and remembers where they are. `kind` comes after them and
    // so counts as content.
    Chunk(Bytes& file, std::string_view name, std::string_view kind = "") : file_(file) {
      file_.Write(name);
      start_ = file_.size();
      file_.WriteLeU32(0);
      file_.Write(kind);
    }
    ~Chunk() {
      // Patches the length in, lowest byte first. Inner chunks must end before outer ones, which
      // the scopes see to, or the outer length would miss bytes.
      const std::size_t length = file_.size() - start_ - 4;
      for (int i = 0; i < 4; ++i) {
        file_.vector()[start_ + std::size_t(i)] = std::uint8_t(length >> (8 * i));
      }
      // Chunks start at even offsets. The extra zero is left out of this chunk's own length, but
      // the enclosing chunk counts it.
      if (length % 2) file_.Write(std::string_view("\0", 1));
    }

   private:
    Bytes& file_;
    std::size_t start_;
  };

  static void Write32(Bytes& file, std::initializer_list<int> numbers) {
    for (const int number : numbers) file.WriteLeU32(std::uint32_t(number));
  }
  static void Write16(Bytes& file, std::initializer_list<int> numbers) {
    for (const int number : numbers) file.WriteLeU16(std::uint16_t(number));
  }

  void WriteHead(Bytes& file) const {
    const Chunk head(file, "avih");
    // Starts with the microseconds per picture, 33'333 at 30 a second, and says two streams with
    // sound or one without. The number must match the stream lists that follow.
    Write32(file,
            {1'000'000 / rate, 0, 0, 0, pictures, 0, sound ? 2 : 1, 0, width, height, 0, 0, 0, 0});
  }
  void WritePicturesHead(Bytes& file) const {
    const Chunk stream(file, "LIST", "strl");
    {
      const Chunk head(file, "strh", "vidsMJPG");
      // Scale 1 and `rate` give the pictures per second; the length is counted in pictures.
      Write32(file, {0, 0, 0, 1, rate, 0, pictures, 0, -1, 0});
      Write16(file, {0, 0, width, height});
    }
    const Chunk form(file, "strf");
    Write32(file, {40, width, height});
    Write16(file, {1, 24});
    file.Write("MJPG");
    Write32(file, {3 * width * height, 0, 0, 0, 0});
  }
  void WriteSoundHead(Bytes& file) const {
    const Chunk stream(file, "LIST", "strl");
    {
      const Chunk head(file, "strh", "auds");
      // One zero more than for the pictures, because "auds" names no codec of its own. The length
      // is counted in samples of two bytes.
      Write32(file, {0, 0, 0, 0, 1, kSoundRate, 0, SamplesBefore(pictures), 0, -1, 2});
      Write16(file, {0, 0, 0, 0});
    }
    const Chunk form(file, "strf");
    Write16(file, {1, 1});
    Write32(file, {kSoundRate, 2 * kSoundRate});
    Write16(file, {2, 16, 0});
  }

  // Takes the difference of rounded totals, so sound never drifts from the pictures: at 24 a
  // second the chunks hold 1837 and 1838 samples in turn. The product is 64 bits wide, since it
  // would leave an int after some 48'000 pictures.
  int SamplesBefore(int picture) const { return int(std::int64_t(picture) * kSoundRate / rate); }
  void WriteSound(Bytes& file, int picture) const {
    constexpr double kPitch = 880, kLoud = 16'000;
    const Chunk chunk(file, "01wb");
    for (int i = SamplesBefore(picture); i < SamplesBefore(picture + 1); ++i) {
      // The first 4410 samples of each second. At 880 Hz that is 88 whole waves, so the beep
      // begins and ends at zero.
      const bool beeps = i % kSoundRate < kFlashMs * kSoundRate / 1000;
      const double wave = std::sin(2 * std::numbers::pi * kPitch * i / kSoundRate);
      file.WriteLeU16(std::uint16_t(std::int16_t(beeps ? kLoud * wave : 0)));
    }
  }

  base::Ref<platform::draw2d::Bitmap> Picture(int number) const {
    // At 30 a second, pictures 0 to 2 flash. Picture 15 has share 0.5 and gets a bar 160 pixels
    // wide along the bottom tenth.
    const double share = double(number % rate) / rate;
    const bool flash = share * 1000 < kFlashMs;
    auto picture =
        base::MakeRef<platform::draw2d::Bitmap>(width, height, flash ? 0xFFFFFFFF : 0xFF101828);
    if (!flash) picture->Fill({0, height * 0.9, width * share, height * 0.1}, 0xFF2BC4B6);
    return picture;
  }
};
