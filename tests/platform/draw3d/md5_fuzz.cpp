// Whatever an md5mesh file says, a model is read or a DataError is thrown.
#include "tests/platform/draw3d/figure.h"
#include "tests/platform/draw3d/foreign_files.h"
#include "tests/support/fuzz.h"

FUZZ(input) {
  using namespace platform::draw3d;
  static const std::string figure = WriteMd5(MakeFigure({2, 1, 2}));
  for (const std::string& file : {Patched(figure, input), "MD5Version 10 " + std::string(input)}) {
    try {
      DecodeModel(base::Bytes(file).span());
    } catch (const base::DataError&) {
    }
  }
}
