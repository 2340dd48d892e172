// foreign_files.h
// Writes a model as other programs would, for readers to bring it back.
#pragma once

#include <fmt/format.h>

#include <map>
#include <string>

#include "base/text/bytes.h"
#include "platform/draw3d/model/model.h"

namespace platform::draw3d {

// Numbers, texts and vectors in the order of a file, all little-endian.
class Line {
 public:
  Line& U8(std::size_t value) {
    bytes_.WriteU8(static_cast<std::uint8_t>(value));
    return *this;
  }
  Line& U16(std::size_t value) {
    bytes_.WriteLeU16(static_cast<std::uint16_t>(value));
    return *this;
  }
  Line& U32(std::size_t value) {
    bytes_.WriteLeU32(static_cast<std::uint32_t>(value));
    return *this;
  }
  Line& F32(float value) {
    bytes_.WriteLeF32(value);
    return *this;
  }
  template <class Vector>
  Line& All(const Vector& vector) {
    for (int i = 0; i < Vector::length(); ++i) bytes_.WriteLeF32(vector[i]);
    return *this;
  }
  Line& Text(std::string_view text) {
    bytes_.Write(text);
    return *this;
  }
  // Returns a copy, so the text outlives a Line() that dies at the end of its statement.
  std::string text() const { return std::string(bytes_.view()); }

 private:
  base::Bytes bytes_;
};

// The vertices of one sub-mesh, numbered anew.
struct OwnVertices {
  // The new number is the count of vertices gathered so far, and emplace leaves the number of a
  // vertex already seen as it is. Indices 40, 41, 40 become 0, 1, 0 with two vertices.
  OwnVertices(const Shape& shape, const SubMesh& part) {
    std::map<std::uint16_t, std::uint16_t> numbers;
    for (std::uint32_t i = 0; i < part.count; ++i) {
      const std::uint16_t old = shape.indices[part.first + i];
      const auto [number, isNew] = numbers.emplace(old, std::uint16_t(vertices.size()));
      if (isNew) vertices.push_back(shape.vertices[old]);
      indices.push_back(number->second);
    }
  }
  std::vector<Vertex> vertices;
  std::vector<std::uint16_t> indices;
};

// ---- awd

inline std::string AwdName(std::string_view name) {
  return Line().U16(name.size()).Text(name).text();
}
// The same bytes as U32(0), a length of nothing. Built by count, since a literal of zero
// characters would end at the first one.
inline const std::string kNoList(4, '\0');

inline std::string AwdBlock(std::size_t id, int kind, const std::string& content) {
  return Line().U32(id).U8(0).U8(kind).U8(0).U32(content.size()).Text(content).text();
}

// The head has 12 bytes: the one at 7 tells the packing, and the four from 8 on hold the size of
// the blocks. Compressed in formats_test.cpp cuts the file at these places, so both must change
// together.
inline std::string AwdFile(const std::string& blocks) {
  return Line().Text("AWD").U8(2).U8(0).U16(0).U8(0).U32(blocks.size()).Text(blocks).text();
}

inline std::string AwdPose(const JointPose& pose) {
  const glm::mat3 axes = glm::mat3_cast(pose.rotation);
  return Line().All(axes[0]).All(axes[1]).All(axes[2]).All(pose.position).text();
}

// A part of a geometry, from its streams and their kinds.
inline std::string AwdPart(std::initializer_list<std::pair<int, const Line*>> streams) {
  // The size in front counts the four zero bytes that open `part` and its streams, but not the
  // four written last.
  Line part;
  part.Text(kNoList);
  for (const auto& [kind, stream] : streams) {
    part.U8(kind).U8(0).U32(stream->text().size()).Text(stream->text());
  }
  return Line().U32(part.text().size()).Text(part.text()).Text(kNoList).text();
}

inline std::string AwdGeometry(const Shape& shape) {
  Line geometry;
  // The name is fixed; a test expects it on a part that no mesh block names.
  geometry.Text(AwdName("shape")).U16(shape.subMeshes.size()).Text(kNoList);
  for (const SubMesh& part : shape.subMeshes) {
    const OwnVertices own(shape, part);
    Line places, normals, pictures, indices, joints, weights;
    for (const Vertex& vertex : own.vertices) {
      places.All(vertex.position);
      normals.All(vertex.normal);
      pictures.All(vertex.uv);
      for (int i = 0; i < shape.jointsPerVertex; ++i) {
        joints.U16(vertex.joints[i]);
        weights.F32(vertex.weights[i] / 255.0f);
      }
    }
    for (const std::uint16_t index : own.indices) indices.U16(index);
    geometry.Text(AwdPart(
        {{1, &places}, {2, &indices}, {3, &pictures}, {4, &normals}, {6, &joints}, {7, &weights}}));
  }
  return geometry.Text(kNoList).text();
}

inline std::string AwdMesh(std::string_view name, std::size_t geometry) {
  const std::string matrix = AwdPose({});
  return Line().U32(0).Text(matrix).Text(AwdName(name)).U32(geometry).U16(0).text() + kNoList +
         kNoList;
}

inline std::string AwdSkeleton(const Skeleton& skeleton) {
  Line line;
  line.Text(AwdName(skeleton.name)).U16(skeleton.joints().size()).Text(kNoList);
  // Joints count from 1 here, which leaves 0 for no parent: the root with parent -1 writes 0, and
  // joint 1 writes number 2 and parent 1. The pose written is the way from the model into the
  // joint, not the bind pose.
  for (std::size_t i = 0; i < skeleton.joints().size(); ++i) {
    const Joint& joint = skeleton.joints()[i];
    line.U16(i + 1).U16(std::size_t(joint.parent + 1)).Text(AwdName(joint.name));
    line.Text(AwdPose(skeleton.toJoint(i))).Text(kNoList).Text(kNoList);
  }
  return line.Text(kNoList).text();
}

// The poses take the ids from `first` on, and the clip the one after them.
inline std::string AwdClip(const Clip& clip, std::size_t first, int ms = 33) {
  std::string blocks;
  Line steps;
  for (int frame = 0; frame < clip.frames; ++frame) {
    Line pose;
    pose.Text(AwdName("")).U16(clip.tracks().size()).Text(kNoList);
    for (std::size_t joint = 0; joint < clip.tracks().size(); ++joint) {
      pose.U8(1).Text(AwdPose(clip.PoseOf(joint, {frame, frame, 0})));
    }
    blocks += AwdBlock(first + frame, 102, pose.Text(kNoList).text());
    steps.U32(first + frame).U16(ms);
  }
  // Ten frames from id 1 on give poses 1 to 10 and clip 11. A caller has to step its own id by
  // frames + 1.
  return blocks + AwdBlock(first + clip.frames, 103,
                           AwdName(clip.name) + Line().U16(clip.frames).text() + kNoList +
                               steps.text() + kNoList);
}

// Ids run on through all parts. MakeFigure gives geometry 1, skeleton 2, "bend" with poses 3 to 12
// and clip 13, "fall" with 14 to 23 and 24, and mesh 25. The skeleton must come right after its
// geometry, since they are paired by order. Clips outside a part are left out.
inline std::string WriteAwd(const Model& model) {
  std::string blocks;
  std::size_t id = 1;
  for (const ModelPart& part : model.parts) {
    const std::size_t geometry = id++;
    blocks += AwdBlock(geometry, 1, AwdGeometry(part.geometry->shape()));
    if (part.skeleton) blocks += AwdBlock(id++, 101, AwdSkeleton(*part.skeleton));
    for (const Ref<Clip>& clip : part.clips) {
      blocks += AwdClip(*clip, id);
      id += clip->frames + 1;
    }
    blocks += AwdBlock(id++, 23, AwdMesh(part.name, geometry));
  }
  return AwdFile(blocks);
}

// ---- 3ds

inline std::string Chunk3ds(int kind, const std::string& content) {
  // The size includes the six bytes of kind and size: 4 bytes of content give 10.
  return Line().U16(kind).U32(content.size() + 6).Text(content).text();
}

// An object in which each sub-mesh is a material. `smoothing`: one number for each triangle.
inline std::string Object3ds(const std::string& name, const Shape& shape,
                             const std::vector<int>& smoothing = {}) {
  Line places, pictures, triangles, groups;
  places.U16(shape.vertices.size());
  pictures.U16(shape.vertices.size());
  for (const Vertex& vertex : shape.vertices) {
    // The format has z up, so y and z change places. That mirrors the shape, which is why the
    // corners below are named 0, 2, 1: the faces keep their outer side. In the pictures v counts
    // from the other edge.
    places.F32(vertex.position.x).F32(vertex.position.z).F32(vertex.position.y);
    pictures.F32(vertex.uv.x).F32(1 - vertex.uv.y);
  }
  triangles.U16(shape.indices.size() / 3);
  for (std::size_t i = 0; i < shape.indices.size(); i += 3) {
    for (const int corner : {0, 2, 1}) triangles.U16(shape.indices[i + corner]);
    triangles.U16(7);
  }
  for (const SubMesh& part : shape.subMeshes) {
    Line material;
    material.Text(part.name).U8(0).U16(part.count / 3);
    // Triangles are listed by number, so a sub-mesh must start at a multiple of 3: first = 90
    // gives the triangles from 30 on.
    for (std::uint32_t i = 0; i < part.count / 3; ++i) material.U16(part.first / 3 + i);
    triangles.Text(Chunk3ds(0x4130, material.text()));
  }
  for (const int group : smoothing) groups.U32(group);
  // No smoothing and a list of zeros make two different files: without the chunk the tests expect
  // round edges, with zeros sharp ones.
  if (!smoothing.empty()) triangles.Text(Chunk3ds(0x4150, groups.text()));
  const std::string mesh = Chunk3ds(0x4110, places.text()) + Chunk3ds(0x4140, pictures.text()) +
                           Chunk3ds(0x4120, triangles.text());
  return Chunk3ds(0x4000, name + '\0' + Chunk3ds(0x4100, mesh));
}

inline std::string File3ds(const std::string& objects) {
  return Chunk3ds(0x4D4D, Chunk3ds(2, std::string(4, '\3')) + Chunk3ds(0x3D3D, objects));
}

inline std::string Write3ds(const Model& model) {
  std::string objects;
  for (const ModelPart& part : model.parts) {
    objects += Object3ds(part.name, part.geometry->shape());
  }
  return File3ds(objects);
}

// ---- md5mesh

// There z is up; `side` is -1 for the axis of a turn.
inline std::string Md5Place(Vec3 place, float side = 1) {
  // Swapping y and z is a mirror, which also reverses the axis of a turn. The place (1, 2, 3)
  // gives ( 1 3 2 ), and with -1 ( -1 -3 -2 ).
  return fmt::format("( {} {} {} )", side * place.x, side * place.z, side * place.y);
}

// `order`: in which the corners of a triangle are named.
inline std::string WriteMd5(const Model& model, std::array<int, 3> order = {0, 1, 2}) {
  const Skeleton& skeleton = *model.parts.at(0).skeleton;
  std::string text = fmt::format("MD5Version 10\ncommandline \"\"\n\nnumJoints {}\nnumMeshes {}\n",
                                 skeleton.joints().size(), model.parts.size());
  text += "\njoints {\n";
  for (std::size_t i = 0; i < skeleton.joints().size(); ++i) {
    // toJoint leads from the model into the joint, so its inverse is where the joint stands in the
    // model, not relative to its parent.
    const JointPose pose = skeleton.toJoint(i).inverse();
    // Only x, y and z are written, and w has to be found from their length. The mirrored turn is
    // (-x, -z, -y, w). Where w is above 0 the signs of all four are changed, which is still the
    // same turn, so the w left out is never above 0.
    const Quat& turn = pose.rotation;
    text += fmt::format("\t\"{}\"\t{} {} {}\t\t// parent\n", skeleton.joints()[i].name,
                        skeleton.joints()[i].parent, Md5Place(pose.position),
                        Md5Place({turn.x, turn.y, turn.z}, turn.w > 0 ? 1 : -1));
  }
  // No line break ends the whole text, so any cut takes the closing brace of the last mesh with
  // it.
  text += "}";
  for (const ModelPart& part : model.parts) {
    const Shape& shape = part.geometry->shape();
    const std::size_t each = shape.jointsPerVertex;
    std::string vertices, weights, triangles;
    for (std::size_t i = 0; i < shape.vertices.size(); ++i) {
      const Vertex& vertex = shape.vertices[i];
      vertices +=
          fmt::format("\tvert {} ( {} {} ) {} {}\n", i, vertex.uv.x, vertex.uv.y, i * each, each);
      for (std::size_t k = 0; k < each; ++k) {
        const JointPose& joint = skeleton.toJoint(vertex.joints[k]);
        weights += fmt::format("\tweight {} {} {} {}\n", i * each + k, vertex.joints[k],
                               vertex.weights[k] / 255.0f,
                               Md5Place(joint.position + Turn(joint.rotation, vertex.position)));
      }
    }
    for (std::size_t i = 0; i < shape.indices.size(); i += 3) {
      triangles += fmt::format("\ttri {} {} {} {}\n", i / 3, shape.indices[i + order[0]],
                               shape.indices[i + order[1]], shape.indices[i + order[2]]);
    }
    text += fmt::format(
        "\n\nmesh {{\n\tshader \"{}\"\n\n\tnumverts {}\n{}\n\tnumtris {}\n{}\n\tnumweights "
        "{}\n{}}}",
        part.name, shape.vertices.size(), vertices, shape.indices.size() / 3, triangles,
        shape.vertices.size() * each, weights);
  }
  return text;
}

}  // namespace platform::draw3d
