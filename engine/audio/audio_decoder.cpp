/*
 * Decodes an Ogg Vorbis file held in memory into 16-bit samples. Vorbisfile pulls the bytes
 * through three callbacks that work on a Reader, a view of the caller's bytes with a place in it.
 * Read opens the stream, appends block after block, and fills the result only when no error came
 * up.
 */
#include "engine/audio/audio_decoder.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>

namespace {

// Ten minutes in stereo: neither long clips nor broken headers may fill the memory.
constexpr size_t kMostSamples = 600 * 48000 * 2;

struct Reader {
  const std::vector<uint8_t>& bytes;
  size_t place = 0;
};

size_t ReadSome(void* to, size_t size, size_t count, void* source) {
  auto& reader = *static_cast<Reader*>(source);
  // Counts whole elements only, as fread does; zero tells the decoder that the data has ended.
  size_t wanted = size == 0 ? 0 : std::min(count, (reader.bytes.size() - reader.place) / size);
  std::memcpy(to, reader.bytes.data() + reader.place, wanted * size);
  reader.place += wanted * size;
  return wanted;
}
int Seek(void* source, ogg_int64_t offset, int from) {
  auto& reader = *static_cast<Reader*>(source);
  auto size = static_cast<ogg_int64_t>(reader.bytes.size());
  ogg_int64_t base = from == SEEK_SET   ? 0
                     : from == SEEK_CUR ? static_cast<ogg_int64_t>(reader.place)
                                        : size;
  if (base + offset < 0 || base + offset > size) return -1;
  reader.place = static_cast<size_t>(base + offset);
  return 0;
}
long Tell(void* source) { return static_cast<long>(static_cast<Reader*>(source)->place); }

}  // namespace

bool AudioDecoder::Read(const std::vector<uint8_t>& bytes, AudioSamples& sound,
                        std::string& error) {
  Reader reader{bytes};
  OggVorbis_File file;
  // There is no callback for closing, since the bytes belong to the caller.
  if (ov_open_callbacks(&reader, &file, nullptr, 0, {&ReadSome, &Seek, nullptr, &Tell}) != 0) {
    error = "no Ogg Vorbis file";
    return false;
  }
  const vorbis_info* info = ov_info(&file, -1);
  int channels = info->channels;
  auto rate = static_cast<int>(info->rate);
  std::vector<int16_t> samples;
  char block[8192];
  int stream = 0;
  bool isWhole = channels == 1 || channels == 2;
  // The limit is checked before a block is added, so a sound that is too long is cut off soon
  // after it, not refused.
  while (isWhole && samples.size() < kMostSamples) {
    long got = ov_read(&file, block, sizeof block, 0, 2, 1, &stream);
    // A hole is a gap in the data after which decoding can go on; other negative results end it as
    // broken.
    if (got == OV_HOLE) continue;
    if (got <= 0) {
      isWhole = got == 0;
      break;
    }
    size_t before = samples.size();
    // The decoder counts bytes: a full block of 8192 gives 4096 values, or 2048 for each ear in
    // stereo.
    samples.resize(before + static_cast<size_t>(got) / 2);
    std::memcpy(samples.data() + before, block, static_cast<size_t>(got) / 2 * 2);
  }
  ov_clear(&file);
  if (!isWhole) {
    error = "takes mono or stereo that is not broken";
    return false;
  }
  sound = {std::move(samples), channels, rate};
  return true;
}
