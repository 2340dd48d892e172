/*
 * Turns the bytes of picture files into bitmaps of four bytes a pixel, and bitmaps back into PNG
 * or JPEG. DecodePicture goes by the first bytes and hands the whole to the decoder for that kind;
 * the two decoders here compare the size in the head with the length of the data before they take
 * memory for pixels. Decoding answers with a bitmap or an error text, while the encoders throw
 * base::DataError. ReadJpeg and WriteJpeg can be left by a jump, so their vectors belong to the
 * callers.
 */
#include "platform/draw2d/texture/picture.h"

#include <cstdio>
// jpeglib.h needs <cstdio> before it.
#include <jerror.h>
#include <jpeglib.h>
#include <png.h>

#include <algorithm>
#include <climits>
#include <csetjmp>
#include <cstring>

#include "base/events/error.h"
#include "base/time/workers.h"
#include "platform/draw2d/texture/container.h"

namespace platform::draw2d {
namespace {

using Span = std::span<const std::uint8_t>;

constexpr std::uint8_t kPngStart[] = {0x89, 'P', 'N', 'G', 0x0D, 0x0A, 0x1A, 0x0A};
constexpr std::uint8_t kJpegStart[] = {0xFF, 0xD8, 0xFF};

constexpr const char* kMissing = "most of the picture is missing";

bool StartsWith(Span bytes, Span start) {
  return bytes.size() >= start.size() && std::equal(start.begin(), start.end(), bytes.begin());
}

// Who says to be bigger than a file of that length can hold would take memory for nothing. The last
// number is how many pixels a byte can stand for at most.
bool MostlyMissing(std::uint32_t width, std::uint32_t height, Span file, int pixelsOfAByte) {
  // Widened before the product, which 32 bits could not hold. With 8256 pixels to a byte, 10000 x
  // 10000 divides to 12112, so a PNG of fewer bytes is refused.
  return std::size_t{width} * height / pixelsOfAByte > file.size();
}

Picture Failed(std::string error) { return {{}, std::move(error)}; }

// ---- PNG

constexpr std::size_t kPngHead = 24;        // up to the height, behind signature, name and width
constexpr int kPixelsOfPngByte = 8 * 1032;  // one bit each, packed as tightly as can be

std::uint32_t ReadU32(Span bytes) {
  // Needs four bytes. The first is widened before its shift, which would else reach the sign of an
  // int. 00 00 01 00 gives 256.
  return std::uint32_t{bytes[0]} << 24 | bytes[1] << 16 | bytes[2] << 8 | bytes[3];
}

PictureSize SizeOfPng(Span bytes) {
  if (bytes.size() < kPngHead) return {};
  // Signature 8, length 4 and name 4 bytes put the width at 16 and the height at 20.
  const std::uint32_t width = ReadU32(bytes.subspan(16)), height = ReadU32(bytes.subspan(20));
  if (width > INT_MAX || height > INT_MAX) return {};
  return {int(width), int(height)};
}

// The file without what stands beside the pixels: texts and profiles could unpack to gigabytes.
std::vector<std::uint8_t> PixelsOfPng(Span bytes) {
  constexpr std::size_t kFrame = 12;  // length, name and checksum of a chunk
  constexpr std::string_view kColours[] = {"tRNS", "gAMA", "sRGB"};
  std::vector<std::uint8_t> kept(std::begin(kPngStart), std::end(kPngStart));
  // The caller has matched the signature, so its eight bytes are there to be skipped. A rest
  // shorter than an empty chunk is dropped.
  for (Span rest = bytes.subspan(kept.size()); rest.size() >= kFrame;) {
    // A length that points beyond the end is cut to what is left. A chunk thus has at least 12
    // bytes, so the loop moves on each time and ends.
    const Span chunk = rest.first(std::min(kFrame + ReadU32(rest), rest.size()));
    const std::string_view name(reinterpret_cast<const char*>(&chunk[4]), 4);
    // A capital first letter marks a chunk that a PNG reader must understand. Of the others, those
    // stay that bear on colour or transparency.
    const bool needed = name[0] >= 'A' && name[0] <= 'Z';
    if (needed || std::ranges::find(kColours, name) != std::end(kColours)) {
      kept.insert(kept.end(), chunk.begin(), chunk.end());
    }
    rest = rest.subspan(chunk.size());
  }
  return kept;
}

struct PngImage {
  // libpng refuses an image whose version is not set.
  PngImage() { image.version = PNG_IMAGE_VERSION; }
  // Frees what the begin call took when DecodePng returns before the finish call.
  ~PngImage() { png_image_free(&image); }
  png_image image{};
};

Picture DecodePng(Span bytes) {
  const std::vector<std::uint8_t> file = PixelsOfPng(bytes);
  PngImage png;
  png_image& image = png.image;
  if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) {
    return Failed(image.message);
  }
  if (!Bitmap::Fits(image.width, image.height)) return Failed("the picture is too big");
  // Measured against the kept chunks, so that long texts do not make up for missing pixels.
  if (MostlyMissing(image.width, image.height, file, kPixelsOfPngByte)) return Failed(kMissing);
  image.format = PNG_FORMAT_RGBA;
  image.flags |= PNG_IMAGE_FLAG_16BIT_sRGB;  // so they are written, unless they say otherwise
  std::vector<std::uint8_t> rgba(PNG_IMAGE_SIZE(image));
  if (!png_image_finish_read(&image, nullptr, rgba.data(), 0, nullptr)) {
    return Failed(image.message);
  }
  return {MakeRef<Bitmap>(int(image.width), int(image.height), std::move(rgba)), ""};
}

// ---- JPEG. The library reports errors by a jump, so nothing with a destructor lives across it.

struct JpegErrors {
  // Must stay first: jpeg->err points at it, and OnJpegError casts that pointer to the whole
  // struct.
  jpeg_error_mgr manager;
  std::jmp_buf back;
  char text[JMSG_LENGTH_MAX];
};

void OnJpegError(j_common_ptr jpeg) {
  auto* errors = reinterpret_cast<JpegErrors*>(jpeg->err);
  errors->manager.format_message(jpeg, errors->text);
  // The library counts on this function not to return. The text is written before the jump, since
  // the jpeg struct is destroyed after it.
  std::longjmp(errors->back, 1);
}

// Small damage is passed over, a missing end is not: half a picture is none.
void OnJpegWarning(j_common_ptr jpeg, int level) {
  // Warnings come with level -1, traces with 0 and more. As this stands in for the library's own
  // function, neither is printed.
  if (level < 0 && jpeg->err->msg_code == JWRN_JPEG_EOF) OnJpegError(jpeg);
}

void Guard(JpegErrors& errors) {
  // Sets all functions to the library's own, so it must come before the two that are replaced.
  jpeg_std_error(&errors.manager);
  errors.manager.error_exit = OnJpegError;
  errors.manager.emit_message = OnJpegWarning;
}

bool ReadJpeg(Span bytes, bool onlySize, PictureSize& size, std::vector<std::uint8_t>& rgba,
              JpegErrors& errors) {
  jpeg_decompress_struct jpeg{};
  Guard(errors);
  // Before the create call, which can itself report an error.
  jpeg.err = &errors.manager;
  if (setjmp(errors.back)) {
    // Holds for a jump out of the create call too: the struct starts zeroed, and destroying passes
    // over what was not made.
    jpeg_destroy_decompress(&jpeg);
    return false;
  }
  jpeg_create_decompress(&jpeg);
  jpeg_mem_src(&jpeg, bytes.data(), bytes.size());
  jpeg_read_header(&jpeg, TRUE);
  size = {int(jpeg.image_width), int(jpeg.image_height)};
  // A picture that does not fit leaves rgba empty and still returns true; DecodeJpeg knows the
  // case by the empty vector.
  if (!onlySize && Bitmap::Fits(jpeg.image_width, jpeg.image_height)) {
    // Must stand after the header, which sets a default, and before the start, which uses it.
    // Alpha comes out as 255.
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    rgba.resize(std::size_t{4} * jpeg.output_width * jpeg.output_height);
    while (jpeg.output_scanline < jpeg.output_height) {
      JSAMPROW row = rgba.data() + std::size_t{4} * jpeg.output_width * jpeg.output_scanline;
      jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_decompress(&jpeg);
  }
  jpeg_destroy_decompress(&jpeg);
  return true;
}

constexpr int kPixelsOfJpegByte = 8 * 64;  // one bit for a block

Picture DecodeJpeg(Span bytes) {
  // A head that cannot be read gives 0 x 0, which passes the test, so that ReadJpeg supplies the
  // error text. 4000 x 3000 pixels need at least 23437 bytes.
  const PictureSize head = SizeOfPicture(bytes);
  if (MostlyMissing(head.width, head.height, bytes, kPixelsOfJpegByte)) return Failed(kMissing);
  PictureSize size;
  std::vector<std::uint8_t> rgba;
  JpegErrors errors;
  if (!ReadJpeg(bytes, false, size, rgba, errors)) return Failed(errors.text);
  if (rgba.empty()) return Failed("the picture is too big");
  return {MakeRef<Bitmap>(size.width, size.height, std::move(rgba)), ""};
}

bool WriteJpeg(const std::uint8_t* rgb, int width, int height, int quality, std::uint8_t** out,
               unsigned long* length) {
  jpeg_compress_struct jpeg{};
  JpegErrors errors;
  Guard(errors);
  jpeg.err = &errors.manager;
  if (setjmp(errors.back)) {
    jpeg_destroy_compress(&jpeg);
    return false;
  }
  jpeg_create_compress(&jpeg);
  // EncodeJpeg passes null and 0, so the library takes the memory by malloc and the caller has to
  // free it.
  jpeg_mem_dest(&jpeg, out, length);
  jpeg.image_width = width;
  jpeg.image_height = height;
  jpeg.input_components = 3;
  jpeg.in_color_space = JCS_RGB;
  // Goes by in_color_space, so that is set before; the quality comes after, or the defaults would
  // replace it.
  jpeg_set_defaults(&jpeg);
  jpeg_set_quality(&jpeg, quality, TRUE);
  jpeg_start_compress(&jpeg, TRUE);
  while (jpeg.next_scanline < jpeg.image_height) {
    auto* row = const_cast<JSAMPROW>(rgb + std::size_t{3} * width * jpeg.next_scanline);
    jpeg_write_scanlines(&jpeg, &row, 1);
  }
  jpeg_finish_compress(&jpeg);
  jpeg_destroy_compress(&jpeg);
  return true;
}

}  // namespace

Picture DecodePicture(Span bytes) {
  if (StartsWith(bytes, kPngStart)) return DecodePng(bytes);
  if (StartsWith(bytes, kJpegStart)) return DecodeJpeg(bytes);
  if (IsContainer(bytes)) return DecodeContainer(bytes);
  return Failed("neither PNG nor JPEG, nor a packed texture");
}

base::Handle<> DecodePicture(base::Workers& workers, Ref<base::Bytes> bytes,
                             std::function<void(const Picture&)> answer) {
  struct Job {
    Ref<base::Bytes> bytes;
    Picture picture;
  };
  // Both functions hold the job, so the bytes and the result outlive this call. The error is there
  // beforehand: for null bytes the work does nothing, and this text is the answer.
  auto job = std::make_shared<Job>(Job{std::move(bytes), Failed("the picture could not be read")});
  const auto work = [job] {
    if (job->bytes) job->picture = DecodePicture(job->bytes->span());
  };
  return workers.Run(work, [job, answer = std::move(answer)] { answer(job->picture); });
}

PictureSize SizeOfPicture(Span bytes) {
  if (StartsWith(bytes, kPngStart)) return SizeOfPng(bytes);
  if (IsContainer(bytes)) return SizeOfContainer(bytes);
  PictureSize size;
  std::vector<std::uint8_t> none;
  JpegErrors errors;
  // The same function reads a JPEG's size and its pixels; here it stops behind the header, and
  // `none` stays empty.
  if (!StartsWith(bytes, kJpegStart) || !ReadJpeg(bytes, true, size, none, errors)) return {};
  return size;
}

Ref<base::Bytes> EncodePng(const Bitmap& bitmap) {
  PngImage png;
  png_image& image = png.image;
  image.width = bitmap.width();
  image.height = bitmap.height();
  image.format = PNG_FORMAT_RGBA;
  auto bytes = MakeRef<base::Bytes>();
  // An upper bound at first. The write puts the true length into `size`, and the second resize
  // cuts the rest off.
  png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
  bytes->vector().resize(size);
  if (!png_image_write_to_memory(&image, bytes->vector().data(), &size, 0, bitmap.pixels(), 0,
                                 nullptr)) {
    throw base::DataError(std::string("the picture cannot be written: ") + image.message);
  }
  bytes->vector().resize(size);
  return bytes;
}

Ref<base::Bytes> EncodeJpeg(const Bitmap& bitmap, int quality) {
  const std::size_t count = std::size_t(bitmap.width()) * bitmap.height();
  std::vector<std::uint8_t> rgb(3 * count);
  for (std::size_t i = 0; i < count; ++i) {
    const std::uint8_t* pixel = bitmap.pixels() + 4 * i;
    // Lays the pixel over black, rounded: 200 at alpha 128 is (25600 + 127) / 255 = 100.
    for (int c = 0; c < 3; ++c) rgb[3 * i + c] = std::uint8_t((pixel[c] * pixel[3] + 127) / 255);
  }
  std::uint8_t* out = nullptr;
  unsigned long length = 0;
  const bool written =
      WriteJpeg(rgb.data(), bitmap.width(), bitmap.height(), quality, &out, &length);
  // Takes over the malloc memory before the throw, so that both ways out free it.
  const std::unique_ptr<std::uint8_t, void (*)(void*)> owner(out, std::free);
  if (!written) throw base::DataError("the picture cannot be written");
  return MakeRef<base::Bytes>(Span(out, length));
}

Ref<Bitmap> RawPicture(const base::Bytes& bytes) {
  const Span data = bytes.span();
  if (data.size() < 4) return {};
  const Span end = data.last(4);
  // Height first, high byte first: 01 E0 02 80 is 480 high and 640 wide. The sign counts, so 80 00
  // and above turn negative before Fits sees them.
  const int height = std::int16_t(end[0] << 8 | end[1]), width = std::int16_t(end[2] << 8 | end[3]);
  if (!Bitmap::Fits(width, height)) return {};
  const std::size_t size = std::size_t{4} * width * height;
  // 640 x 480 needs 1228800 bytes in front of the last four. Surplus bytes between them are passed
  // over.
  if (size > data.size() - 4) return {};
  std::vector<std::uint8_t> rgba(size);
  for (std::size_t i = 0; i < size; i += 4) {
    std::copy_n(&data[i + 1], 3, &rgba[i]);
    rgba[i + 3] = 255;
  }
  return MakeRef<Bitmap>(width, height, std::move(rgba));
}

}  // namespace platform::draw2d
