// Whatever the bytes are, a model is read or a DataError is thrown.
#include "base/error.h"
#include "platform/draw3d/model/ad3.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
  try {
    platform::draw3d::ReadAd3({data, size});
  } catch (const base::DataError&) {
  }
  return 0;
}
