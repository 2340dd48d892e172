#include "base/codec/zip.h"
#include "tests/support/fuzz.h"

static std::string Sample() {
  const base::ZipEntry entries[] = {{"a.txt", base::MakeRef<base::Bytes>(std::string(300, 'a'))},
                                    {"dir/", nullptr},
                                    {"dir/b", base::MakeRef<base::Bytes>("b")}};
  return std::string(base::WriteZip(entries)->view());
}

FUZZ(input) {
  static const std::string sample = Sample();
  const auto zip = base::Zip::Open(base::MakeRef<base::Bytes>(Patched(sample, input)));
  if (!zip) return;
  for (std::size_t i = 0; i < zip->names().size(); ++i) zip->Read(i);
}
