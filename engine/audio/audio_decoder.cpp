#include "engine/audio/audio_decoder.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cmath>
#include <cstring>

namespace {

// Ten minutes in stereo: neither long clips nor broken headers may fill the memory.
constexpr size_t kMostSamples = 600 * 48000 * 2;

uint32_t Number(const uint8_t* bytes, int count) {
  uint32_t number = 0;
  for (int i = 0; i < count; ++i) number |= static_cast<uint32_t>(bytes[i]) << (8 * i);
  return number;
}

struct WavFormat {
  uint32_t encoding = 0, channels = 0, rate = 0, bits = 0;
};
constexpr uint32_t kWhole = 1, kFloat = 3, kExtended = 0xFFFE;

int16_t WavSample(const uint8_t* bytes, const WavFormat& format) {
  if (format.encoding == kFloat) {
    float value;
    std::memcpy(&value, bytes, sizeof value);
    if (!std::isfinite(value)) return 0;
    return static_cast<int16_t>(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767));
  }
  if (format.bits == 8) return static_cast<int16_t>((static_cast<int>(bytes[0]) - 128) * 256);
  return static_cast<int16_t>(Number(bytes + format.bits / 8 - 2, 2));  // the two upper bytes
}

struct Reader {
  const std::vector<uint8_t>& bytes;
  size_t place = 0;
};

size_t ReadSome(void* to, size_t size, size_t count, void* source) {
  auto& reader = *static_cast<Reader*>(source);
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

bool AudioDecoder::ReadWav(const std::vector<uint8_t>& bytes, AudioSamples& sound,
                           std::string& error) {
  if (bytes.size() < 12 || std::memcmp(bytes.data(), "RIFF", 4) != 0 ||
      std::memcmp(bytes.data() + 8, "WAVE", 4) != 0) {
    error = "no WAV file";
    return false;
  }
  WavFormat format;
  for (size_t place = 12; place + 8 <= bytes.size();) {
    const uint8_t* chunk = bytes.data() + place;
    size_t size = std::min<size_t>(Number(chunk + 4, 4), bytes.size() - place - 8);
    const uint8_t* data = chunk + 8;
    if (std::memcmp(chunk, "fmt ", 4) == 0 && size >= 16) {
      format = {Number(data, 2), Number(data + 2, 2), Number(data + 4, 4), Number(data + 14, 2)};
      if (format.encoding == kExtended && size >= 26) format.encoding = Number(data + 24, 2);
    } else if (std::memcmp(chunk, "data", 4) == 0) {
      bool isWhole = format.encoding == kWhole && (format.bits == 8 || format.bits == 16 ||
                                                   format.bits == 24 || format.bits == 32);
      bool isFloat = format.encoding == kFloat && format.bits == 32;
      if ((!isWhole && !isFloat) || format.channels < 1 || format.channels > 2 ||
          format.rate < 1000 || format.rate > 384000) {
        error = "takes mono or stereo, 8 to 32 bits, uncompressed";
        return false;
      }
      size_t width = format.bits / 8;
      size_t count = std::min(size / width, kMostSamples) / format.channels * format.channels;
      std::vector<int16_t> samples(count);
      for (size_t i = 0; i < count; ++i) samples[i] = WavSample(data + i * width, format);
      sound = {std::move(samples), static_cast<int>(format.channels),
               static_cast<int>(format.rate)};
      return true;
    }
    place += 8 + size + size % 2;
  }
  error = "has no samples";
  return false;
}

bool AudioDecoder::ReadOgg(const std::vector<uint8_t>& bytes, AudioSamples& sound,
                           std::string& error) {
  Reader reader{bytes};
  OggVorbis_File file;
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
  while (isWhole && samples.size() < kMostSamples) {
    long got = ov_read(&file, block, sizeof block, 0, 2, 1, &stream);
    if (got == OV_HOLE) continue;
    if (got <= 0) {
      isWhole = got == 0;
      break;
    }
    size_t before = samples.size();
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
