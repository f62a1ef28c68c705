/*
 * Reads the animations of binary glTF files into clips and samples their tracks. LoadAll looks in
 * a cache first; on a miss ReadClips parses the file and ReadClip gathers the channels of each
 * animation into parts by node name. ReadTrack checks the keys and converts them to the engine's
 * space before they are stored. At relies on these checks: its times are sorted and there is one
 * value for each time.
 */
#include "engine/animation/animation_clip.h"

#include <algorithm>
#include <cstring>
#include <map>

#define TINYGLTF_NO_STB_IMAGE
#define TINYGLTF_NO_STB_IMAGE_WRITE
#define TINYGLTF_NO_INCLUDE_STB_IMAGE
#define TINYGLTF_NO_INCLUDE_STB_IMAGE_WRITE
#include <tiny_gltf.h>

#include "engine/core/files.h"
#include "engine/core/log.h"
#include "engine/core/run_static.h"
#include "engine/render/gltf_space.h"

namespace {

// Keyed by the path as given. The empty list of an unreadable file is kept too, so the file is
// neither read nor reported again in the same run.
RunStatic<std::map<std::string, std::vector<Shared<AnimationClip>>>> s_clips;

// The numbers of an accessor; empty when they are no floats or not all in the file.
std::vector<float> ReadFloats(const tinygltf::Model& model, int index) {
  if (index < 0 || static_cast<size_t>(index) >= model.accessors.size()) return {};
  const tinygltf::Accessor& accessor = model.accessors[static_cast<size_t>(index)];
  // Sparse accessors keep part of their numbers elsewhere, so they are turned down like other
  // component types.
  if (accessor.componentType != TINYGLTF_COMPONENT_TYPE_FLOAT || accessor.sparse.isSparse ||
      accessor.bufferView < 0 ||
      static_cast<size_t>(accessor.bufferView) >= model.bufferViews.size())
    return {};
  const tinygltf::BufferView& view = model.bufferViews[static_cast<size_t>(accessor.bufferView)];
  if (view.buffer < 0 || static_cast<size_t>(view.buffer) >= model.buffers.size()) return {};
  const std::vector<unsigned char>& bytes = model.buffers[static_cast<size_t>(view.buffer)].data;
  int components = tinygltf::GetNumComponentsInType(static_cast<uint32_t>(accessor.type));
  int stride = accessor.ByteStride(view);
  // The stride may exceed the size of a row when other data lies in between, but it may not be
  // smaller. Unknown types and bad strides come back negative and end here as well.
  if (components < 1 || stride < components * 4) return {};
  size_t begin = view.byteOffset + accessor.byteOffset;
  auto row = static_cast<size_t>(components) * 4;
  // The last row needs no full stride: 3 rows of 12 bytes at a stride of 16 take 2 * 16 + 12 = 44
  // bytes. The earlier tests must come first, since they keep the unsigned product and the
  // subtraction from wrapping around.
  if (accessor.count == 0 || accessor.count > bytes.size() || begin > bytes.size() ||
      (accessor.count - 1) * static_cast<size_t>(stride) + row > bytes.size() - begin)
    return {};
  std::vector<float> numbers(accessor.count * static_cast<size_t>(components));
  // Copies row by row to leave out the gaps of the stride. memcpy also copes with floats that are
  // not aligned in the file.
  for (size_t i = 0; i < accessor.count; ++i)
    std::memcpy(&numbers[i * static_cast<size_t>(components)],
                &bytes[begin + i * static_cast<size_t>(stride)], row);
  return numbers;
}

// Fills a track and returns false when the keys do not fit together. The track may then hold times
// without values, so the caller must discard it.
template <class T, class Convert>
bool ReadTrack(const tinygltf::Model& model, const tinygltf::AnimationSampler& sampler,
               AnimationTrack<T>& track, Convert convert) {
  constexpr size_t kNumbers = sizeof(T) / sizeof(float);
  track.times = ReadFloats(model, sampler.input);
  std::vector<float> numbers = ReadFloats(model, sampler.output);
  bool hasTangents = sampler.interpolation == "CUBICSPLINE";  // around each value; not used
  // A cubic key stores an incoming tangent, the value and an outgoing tangent. For a Vec3 that
  // makes 9 numbers a key, with the value starting at number 3.
  size_t step = kNumbers * (hasTangents ? 3 : 1);
  track.steps = sampler.interpolation == "STEP";
  // Sorted times are needed by the binary search in At and by SetParts, which takes the last time
  // as the latest.
  if (track.times.empty() || numbers.size() != track.times.size() * step ||
      !std::ranges::is_sorted(track.times))
    return false;
  for (size_t i = 0; i < track.times.size(); ++i)
    track.values.push_back(convert(&numbers[i * step + (hasTangents ? kNumbers : 0)]));
  return true;
}

// Adds an empty part when the name is new. The reference holds only until another part is added,
// as the vector may then move its contents.
AnimationClip::Part& PartNamed(std::vector<AnimationClip::Part>& parts, const std::string& name) {
  auto found = std::ranges::find(parts, name, &AnimationClip::Part::name);
  if (found != parts.end()) return *found;
  parts.emplace_back().name = name;
  return parts.back();
}

Shared<AnimationClip> ReadClip(const tinygltf::Model& model, const tinygltf::Animation& animation,
                               const std::string& path) {
  std::vector<AnimationClip::Part> parts;
  for (const tinygltf::AnimationChannel& channel : animation.channels) {
    if (channel.target_node < 0 || static_cast<size_t>(channel.target_node) >= model.nodes.size() ||
        channel.sampler < 0 || static_cast<size_t>(channel.sampler) >= animation.samplers.size())
      continue;
    const auto& sampler = animation.samplers[static_cast<size_t>(channel.sampler)];
    const std::string& name = model.nodes[static_cast<size_t>(channel.target_node)].name;
    // Works on a copy, so a damaged track leaves the stored part as it was. Other target paths,
    // such as weights, pass through without a change.
    AnimationClip::Part part = PartNamed(parts, name);
    bool isGood = true;
    if (channel.target_path == "translation")
      isGood = ReadTrack(model, sampler, part.position, [](const float* n) {
        return GltfSpace::Point({n[0], n[1], n[2]});
      });
    else if (channel.target_path == "rotation")
      isGood = ReadTrack(model, sampler, part.rotation, [](const float* n) {
        // The file stores x, y, z, w, while the constructor takes w first. Normalizing removes
        // rounding errors in the stored numbers.
        return GltfSpace::Rotation(glm::normalize(Quat(n[3], n[0], n[1], n[2])));
      });
    else if (channel.target_path == "scale")
      isGood = ReadTrack(model, sampler, part.scale,
                         [](const float* n) { return Vec3(n[0], n[1], n[2]); });
    if (isGood)
      PartNamed(parts, name) = std::move(part);
    else
      Log::Error(path + ": clip '" + animation.name + "' has damaged keys for '" + name + "'");
  }
  auto clip = Shared<AnimationClip>::Make();
  clip->SetName(animation.name);
  clip->SetParts(std::move(parts));
  return clip;
}

std::vector<Shared<AnimationClip>> ReadClips(const std::string& path) {
  auto bytes = Files::ReadBytes(Files::ContentPath(path));
  tinygltf::Model model;
  tinygltf::TinyGLTF reader;
  // Reports each picture as loaded without decoding it: clips need none, and the stb loader is
  // switched off above.
  reader.SetImageLoader([](tinygltf::Image*, int, std::string*, std::string*, int, int,
                           const unsigned char*, int, void*) { return true; },
                        nullptr);
  // This text remains when there are no bytes, because the condition then stops before the reader
  // runs.
  std::string error = "there is no such file", warning;
  if (!bytes || bytes->size() > UINT32_MAX ||
      !reader.LoadBinaryFromMemory(&model, &error, &warning, bytes->data(),
                                   static_cast<unsigned>(bytes->size()))) {
    Log::Error(path + ": no clips can be read: " + error.substr(0, error.find('\n')));
    return {};
  }
  std::vector<Shared<AnimationClip>> clips;
  for (const tinygltf::Animation& animation : model.animations)
    clips.push_back(ReadClip(model, animation, path));
  return clips;
}

}  // namespace

template <class T>
T AnimationTrack<T>::At(float time) const {
  // Finds the first key after the time. With times 0, 1 and 3, a time of 2 gives next = 2 and a
  // share of (2 - 1) / (3 - 1) = 0.5. Keys at equal times never divide by zero, since the key
  // before is at or below the time and the next one above it.
  auto next = static_cast<size_t>(std::ranges::upper_bound(times, time) - times.begin());
  if (next == 0) return values.front();
  if (next == times.size()) return values.back();
  if (steps) return values[next - 1];
  float share = (time - times[next - 1]) / (times[next] - times[next - 1]);
  if constexpr (std::is_same_v<T, Quat>)
    return Slerp(values[next - 1], values[next], share);
  else
    return Lerp(values[next - 1], values[next], share);
}
// The body of At is only in this source, so the two kinds of track in use must be instantiated
// here.
template struct AnimationTrack<Vec3>;
template struct AnimationTrack<Quat>;

void AnimationClip::SetParts(std::vector<Part> parts) {
  _parts = std::move(parts);
  // The length runs from 0 to the latest last key of all tracks, even if the first key comes
  // later. Without keys it is 0.
  _length = 0;
  for (const Part& part : _parts)
    for (const std::vector<float>* times :
         {&part.position.times, &part.rotation.times, &part.scale.times})
      if (!times->empty()) _length = std::max(_length, times->back());
}

std::vector<Shared<AnimationClip>> AnimationClip::LoadAll(const std::string& modelPath) {
  auto found = s_clips->find(modelPath);
  if (found == s_clips->end()) found = s_clips->emplace(modelPath, ReadClips(modelPath)).first;
  return found->second;
}
