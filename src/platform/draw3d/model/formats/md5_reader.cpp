// A text of words: "joints" and each "mesh" are followed by rows in braces. Places and turns of the
// joints are those in the model, and a vertex is the mean of points that hang on joints.
#include <algorithm>

#include "base/text/text.h"
#include "base/value/value.h"
#include "platform/draw3d/model/checks.h"
#include "platform/draw3d/model/formats/formats.h"
#include "platform/draw3d/model/formats/parts.h"

namespace platform::draw3d {
namespace {

// Splits the text into words and builds one part for each mesh, all on one skeleton. The joints
// have to come before the meshes, because weights refer to them by number and vertices are
// computed from their poses in the model. Only when the last mesh is read can the direction of the
// triangles be judged, for all meshes together; after that come normals and parts. The number here
// bounds the rows that a count may announce.
constexpr std::size_t kMostRows = 1 << 24;

// Takes one word after the other. Brackets only please the eye, like blanks.
class Words {
 public:
  // Keeps a view of the text, and the words it hands out point into it as well. The text must
  // outlive both.
  explicit Words(std::string_view text) : text_(text) {}

  // "" behind the last one.
  std::string_view Next() {
    SkipBlanks();
    if (text_.empty()) return "";
    if (text_[0] == '"') {
      const std::size_t end = text_.find('"', 1);
      Check(end != text_.npos, "a text without an end");
      const std::string_view word = text_.substr(1, end - 1);
      text_.remove_prefix(end + 1);
      return word;
    }
    // Braces are no blanks and need blanks around them to be words of their own. "(1 2)" gives 1
    // and 2, but "{1" stays one word.
    const std::size_t end = std::min(text_.find_first_of(kBlanks), text_.size());
    const std::string_view word = text_.substr(0, end);
    text_.remove_prefix(end);
    return word;
  }
  void Expect(std::string_view wanted) {
    const std::string_view word = Next();
    Check(word == wanted, "'{}' instead of '{}'", base::CleanUtf8(word), wanted);
  }
  double Number() {
    const std::string_view word = Next();
    const double number = word.empty() ? NAN : base::TextToNumber(word);
    // Tested as a float, since that is how most numbers end up: 1e39 is refused although a double
    // could hold it. The end of the text arrives here as NAN and fails, too.
    Check(std::isfinite(static_cast<float>(number)), "'{}' instead of a number",
          base::CleanUtf8(word));
    return number;
  }
  // From 0 to below `end`.
  std::size_t Index(std::size_t end) {
    // A fraction is cut off, so 2.7 counts as 2. With `end` 0 no number passes.
    const double number = Number();
    Check(number >= 0 && number < static_cast<double>(end), "number {} of {}", number, end);
    return static_cast<std::size_t>(number);
  }
  // y and z change places: there z is up.
  Vec3 Place() {
    // The text's order is x, z, y as named here: "(1 2 3)" becomes {1, 3, 2}. The three calls must
    // stay in this order.
    const double x = Number(), z = Number(), y = Number();
    return {x, y, z};
  }

 private:
  static constexpr std::string_view kBlanks = " \t\r\n()";

  void SkipBlanks() {
    // Blanks and remarks may alternate, hence the loop. A remark is removed up to its line break,
    // which goes as a blank in the next round.
    while (true) {
      text_.remove_prefix(std::min(text_.find_first_not_of(kBlanks), text_.size()));
      if (!text_.starts_with("//")) return;
      text_.remove_prefix(std::min(text_.find('\n'), text_.size()));
    }
  }

  std::string_view text_;
};

// The three parts of a unit quaternion whose fourth is never positive.
Quat ReadTurn(Words& words) {
  const Vec3 axis = words.Place();
  // Rounded numbers can bring the squares slightly above 1. The root below is then taken of 0
  // instead of a negative number. Parts of 0, 0, 0 leave 1 and give a fourth part of -1, which is
  // no turn at all.
  const float rest = 1 - glm::dot(axis, axis);
  // What turned to the left there turns to the right here.
  return glm::normalize(Quat(-std::sqrt(std::max(0.0f, rest)), -axis));
}

// So many numbered rows, each with its word in front.
template <class Read>
void ReadRows(Words& words, std::string_view row, Read read) {
  // `read` has to take exactly the words behind the row's number, or the next row's word is not
  // found. Rows must be numbered 0, 1, 2 and so on without gaps.
  const std::size_t rows = words.Index(kMostRows);
  for (std::size_t i = 0; i < rows; ++i) {
    words.Expect(row);
    Check(words.Index(rows) == i, "{} {} stands in another place", row, i);
    read();
  }
}

struct Point {
  std::size_t joint = 0;
  float share = 0;  // in the vertex
  Vec3 place{0};    // as seen from the joint
};

struct Corner {
  Vec2 uv;
  std::size_t first = 0, count = 0;  // of its points
};

// A finished mesh waits here, since its triangles may still have to be turned round.
struct Mesh {
  std::string name;
  Shape shape;
};

class Md5Reader {
 public:
  explicit Md5Reader(std::string_view text) : words_(text) {}
  Model Read();

 private:
  void ReadJoints();
  void ReadMesh();
  void AddVertex(const Corner& corner, const std::vector<Point>& points, Shape& shape) const;
  bool IsInsideOut() const;

  Words words_;
  std::vector<Joint> joints_;
  // Has the same order as `joints_`, whose bind poses are relative to the parent.
  std::vector<JointPose> poses_;  // in the model
  std::vector<Mesh> meshes_;
};

void Md5Reader::ReadJoints() {
  words_.Expect("{");
  for (auto name = words_.Next(); name != "}"; name = words_.Next()) {
    Joint joint{.name = base::CleanUtf8(name)};
    const double parent = words_.Number();  // -1: none
    // Only earlier joints are allowed, so the parent's pose is already in `poses_` below.
    Check(parent >= -1 && parent < static_cast<double>(joints_.size()),
          "joint '{}' stands before its parent", joint.name);
    joint.parent = static_cast<int>(parent);
    const Vec3 place = words_.Place();
    poses_.push_back({place, ReadTurn(words_)});
    joint.bind = poses_.back();
    // Takes the parent's pose out of the joint's: with a parent at y = 10 and a joint at y = 14,
    // neither turned, 4 remains.
    if (joint.parent >= 0) joint.bind = poses_[joint.parent].inverse() * joint.bind;
    joints_.push_back(std::move(joint));
  }
  Check(joints_.size() <= Skeleton::kMostJoints, "{} joints of at most {}", joints_.size(),
        Skeleton::kMostJoints);
}

void Md5Reader::AddVertex(const Corner& corner, const std::vector<Point>& points,
                          Shape& shape) const {
  // Must come first, as a subspan beyond the end is undefined.
  Check(corner.first + corner.count <= points.size(), "a vertex with weights {} + {} of {}",
        corner.first, corner.count, points.size());
  Vertex vertex{.uv = corner.uv};
  std::vector<Pull> pulls;
  for (const Point& point : std::span(points).subspan(corner.first, corner.count)) {
    const JointPose& joint = poses_[point.joint];
    // Each point is carried from its joint into the model and added by its share: points at x = 2
    // and x = 4 with 0.5 each give 3. The sum is not divided afterwards, so the shares are
    // expected to add up to 1.
    vertex.position += point.share * (joint.position + Turn(joint.rotation, point.place));
    pulls.push_back({point.joint, point.share});
  }
  Bind(vertex, std::move(pulls));
  // The place is made from all points, but a vertex has room for only so many joints.
  const int used = static_cast<int>(std::min(corner.count, vertex.joints.size()));
  shape.jointsPerVertex = std::max(shape.jointsPerVertex, used);
  shape.vertices.push_back(vertex);
}

void Md5Reader::ReadMesh() {
  Mesh mesh{.name = "mesh" + std::to_string(meshes_.size())};
  std::vector<Corner> corners;
  std::vector<Point> points;
  words_.Expect("{");
  for (auto word = words_.Next(); word != "}"; word = words_.Next()) {
    if (word == "shader") {
      mesh.name = base::CleanUtf8(words_.Next());
    } else if (word == "numverts") {
      ReadRows(words_, "vert", [&] {
        const double u = words_.Number(), v = words_.Number();
        const std::size_t first = words_.Index(kMostRows);
        // The count may be as high as the greatest number of joints, hence the + 1: Index()
        // excludes its end.
        corners.push_back({Vec2(u, v), first, words_.Index(Skeleton::kMostJoints + 1)});
      });
    } else if (word == "numtris") {
      ReadRows(words_, "tri", [&] {
        for (int i = 0; i < 3; ++i) {
          // Corners are checked against the vertices read so far, so "numverts" must come before
          // "numtris".
          mesh.shape.indices.push_back(static_cast<std::uint16_t>(words_.Index(corners.size())));
        }
      });
    } else if (word == "numweights") {
      ReadRows(words_, "weight", [&] {
        const std::size_t joint = words_.Index(joints_.size());
        const auto share = static_cast<float>(words_.Number());
        points.push_back({joint, share, words_.Place()});
      });
    } else {
      Check(false, "'{}' is unknown", base::CleanUtf8(word));
    }
  }
  CheckRoom(mesh.shape, corners.size());
  // Waits for the closing brace because the weights may stand behind the vertices that use them.
  for (const Corner& corner : corners) AddVertex(corner, points, mesh.shape);
  meshes_.push_back(std::move(mesh));
}

// Programs don't agree on the direction of a triangle. The volume of the whole figure tells it.
bool Md5Reader::IsInsideOut() const {
  double volume = 0;
  for (const Mesh& mesh : meshes_) {
    const auto at = [&](std::size_t i) {
      return mesh.shape.vertices[mesh.shape.indices[i]].position;
    };
    for (std::size_t i = 0; i < mesh.shape.indices.size(); i += 3) {
      // Six times the signed volume between the triangle and the origin; only the sign of the sum
      // matters. Corners on the x, y and z axes at 1 give 1 in that order and -1 with two of them
      // swapped.
      volume += glm::dot(at(i), glm::cross(at(i + 1), at(i + 2)));
    }
  }
  return volume < 0;
}

Model Md5Reader::Read() {
  std::size_t wanted = 0;
  for (auto word = words_.Next(); !word.empty(); word = words_.Next()) {
    if (word == "joints") {
      ReadAt("joints", [&] { ReadJoints(); });
    } else if (word == "mesh") {
      ReadAt("mesh " + std::to_string(meshes_.size()), [&] { ReadMesh(); });
    } else if (word == "MD5Version") {
      words_.Expect("10");
    } else if (word == "numMeshes") {
      wanted = words_.Index(kMostRows);
    } else {
      // An unknown word is taken to have exactly one value, which is skipped with it.
      words_.Next();  // a remark of its writer, or how many joints come
    }
  }
  // `wanted` stays 0 when the text gives no number of meshes, and that is refused as well.
  Check(wanted > 0 && meshes_.size() == wanted, "{} of {} meshes", meshes_.size(), wanted);
  const bool isInsideOut = IsInsideOut();
  const auto skeleton = base::MakeRef<Skeleton>("", std::move(joints_));
  Model model;
  for (Mesh& mesh : meshes_) {
    auto& indices = mesh.shape.indices;
    for (std::size_t i = 0; isInsideOut && i < indices.size(); i += 3) {
      // Swapping two corners reverses the triangle: 0, 1, 2 becomes 0, 2, 1. It is done ahead of
      // AddNormals, so that the normals are made from the final order.
      std::swap(indices[i + 1], indices[i + 2]);
    }
    AddNormals(mesh.shape);
    model.parts.push_back(MakePart(std::move(mesh.name), std::move(mesh.shape), skeleton));
  }
  return model;
}

}  // namespace

Model ReadMd5Mesh(std::span<const std::uint8_t> bytes) {
  const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
  return ReadAt("md5mesh", [&] { return Md5Reader(text).Read(); });
}

}  // namespace platform::draw3d
