// The file's numbers are little-endian, a text ends with a zero. It is a tree of chunks: u16 kind,
// u32 length with these six bytes, content. Kinds that are not named here are skipped.
#include <map>

#include "platform/draw3d/model/checks.h"
#include "platform/draw3d/model/formats/formats.h"
#include "platform/draw3d/model/formats/parts.h"

namespace platform::draw3d {
namespace {

using base::Bytes;

enum Chunk {
  kMain = 0x4D4D,
  kScene = 0x3D3D,
  kObject = 0x4000,
  kMesh = 0x4100,
  kPlaces = 0x4110,
  kTriangles = 0x4120,
  kMaterial = 0x4130,
  kPicture = 0x4140,
  kSmoothing = 0x4150
};

// Calls `read(kind, content)` for each chunk.
template <class Read>
void ForEachChunk(Bytes& chunks, Read read) {
  constexpr std::size_t kHead = 6;
  while (chunks.left() > 0) {
    const int kind = chunks.ReadLeU16();
    const std::size_t length = chunks.ReadLeU32();
    Check(length >= kHead, "a chunk of {} bytes", length);
    Bytes content(chunks.ReadSpan(length - kHead));
    read(kind, content);
  }
}

// The same for those of one kind.
template <class Read>
void ForEach(Chunk wanted, Bytes& chunks, Read read) {
  ForEachChunk(chunks, [&](int kind, Bytes& content) {
    if (kind == wanted) read(content);
  });
}

std::string ReadName(Bytes& chunk) {
  const std::size_t length = chunk.view().substr(chunk.position()).find('\0');
  Check(length != std::string_view::npos, "a name without an end");
  std::string name = chunk.ReadText(length);
  chunk.ReadU8();
  return name;
}

// An entry's bytes are checked by its reader, and there are at most 65,535.
template <class Entry, class Read>
std::vector<Entry> ReadAll(Bytes& chunk, Read read) {
  std::vector<Entry> entries(chunk.ReadLeU16());
  for (Entry& entry : entries) entry = read(chunk);
  return entries;
}

struct Triangle {
  std::uint16_t corners[3];
  // Bits of the groups within which the surface looks round; none: the triangle looks flat.
  std::uint32_t smoothing = 1;
};

struct Object {
  std::vector<Vec3> places;
  std::vector<Vec2> pictures;
  std::vector<Triangle> triangles;
  struct Material {
    std::string name;
    std::vector<std::uint16_t> triangles;
  };
  std::vector<Material> materials;
};

std::uint16_t ReadNumber(Bytes& chunk) { return chunk.ReadLeU16(); }

Triangle ReadTriangle(Bytes& chunk) {
  Triangle triangle;
  for (std::uint16_t& corner : triangle.corners) corner = chunk.ReadLeU16();
  chunk.ReadLeU16();  // which edges an editor shows
  return triangle;
}

void ReadTriangles(Bytes& chunk, Object& object) {
  object.triangles = ReadAll<Triangle>(chunk, ReadTriangle);
  ForEachChunk(chunk, [&](int kind, Bytes& content) {
    if (kind == kMaterial) {
      std::string name = ReadName(content);
      object.materials.push_back({std::move(name), ReadAll<std::uint16_t>(content, ReadNumber)});
    } else if (kind == kSmoothing) {
      for (Triangle& triangle : object.triangles) triangle.smoothing = content.ReadLeU32();
    }
  });
}

void ReadMesh(Bytes& mesh, Object& object) {
  ForEachChunk(mesh, [&](int kind, Bytes& content) {
    if (kind == kPlaces) object.places = ReadAll<Vec3>(content, ReadFloats<Vec3>);
    if (kind == kPicture) object.pictures = ReadAll<Vec2>(content, ReadFloats<Vec2>);
    if (kind == kTriangles) ReadTriangles(content, object);
  });
}

// The object's triangles as ours: y is up, and the picture's first row at the top. A vertex on the
// border of two smoothing groups becomes two.
class ShapeMaker {
 public:
  explicit ShapeMaker(const Object& object) : object_(object) {}

  Shape Make() {
    std::vector<std::uint16_t> rest;
    std::vector<bool> taken(object_.triangles.size());
    for (const Object::Material& material : object_.materials) {
      Add(material);
      for (const std::uint16_t triangle : material.triangles) taken[triangle] = true;
    }
    for (std::size_t i = 0; i < taken.size(); ++i) {
      if (!taken[i]) rest.push_back(static_cast<std::uint16_t>(i));
    }
    if (!rest.empty()) Add({"", std::move(rest)});
    AddNormals(shape_);
    return std::move(shape_);
  }

 private:
  void Add(const Object::Material& material) {
    SubMesh part{.name = material.name, .first = static_cast<std::uint32_t>(shape_.indices.size())};
    for (const std::uint16_t number : material.triangles) {
      Check(number < object_.triangles.size(), "material '{}' on triangle {} of {}", material.name,
            number, object_.triangles.size());
      const Triangle& triangle = object_.triangles[number];
      // A flat triangle shares its corners with nobody.
      const std::uint64_t surface =
          triangle.smoothing ? triangle.smoothing : (std::uint64_t{number} + 1) << 32;
      for (const int corner : {0, 2, 1}) {
        shape_.indices.push_back(VertexOf(triangle.corners[corner], surface));
      }
    }
    part.count = static_cast<std::uint32_t>(shape_.indices.size()) - part.first;
    shape_.subMeshes.push_back(std::move(part));
  }

  std::uint16_t VertexOf(std::uint16_t place, std::uint64_t surface) {
    const auto [vertex, isNew] = vertices_.try_emplace({place, surface}, shape_.vertices.size());
    if (!isNew) return vertex->second;
    Check(place < object_.places.size(), "a corner at place {} of {}", place,
          object_.places.size());
    CheckRoom(shape_, 1);
    const Vec3 at = object_.places[place];
    const Vec2 uv = place < object_.pictures.size() ? object_.pictures[place] : Vec2(0, 1);
    shape_.vertices.push_back({.position = {at.x, at.z, at.y}, .uv = {uv.x, 1 - uv.y}});
    return vertex->second;
  }

  const Object& object_;
  std::map<std::pair<std::uint16_t, std::uint64_t>, std::uint16_t> vertices_;
  Shape shape_;
};

void ReadObject(Bytes& chunk, Model& model) {
  const std::string name = ReadName(chunk);
  ReadAt("object '" + name + "'", [&] {
    Object object;
    ForEach(kMesh, chunk, [&](Bytes& mesh) { ReadMesh(mesh, object); });
    if (object.triangles.empty()) return;  // a lamp, a camera or a mere point
    model.parts.push_back(MakePart(name, ShapeMaker(object).Make()));
  });
}

}  // namespace

Model Read3ds(std::span<const std::uint8_t> bytes) {
  return ReadAt("3ds", [&] {
    Bytes file(bytes);
    Model model;
    ForEach(kMain, file, [&](Bytes& main) {
      ForEach(kScene, main, [&](Bytes& scene) {
        ForEach(kObject, scene, [&](Bytes& object) { ReadObject(object, model); });
      });
    });
    return model;
  });
}

}  // namespace platform::draw3d
