#pragma once

#include <string>
#include <vector>

#include "engine/audio/audio_clip.h"

namespace AudioDecoder {

// Turns the bytes of an Ogg Vorbis file into samples. For a broken file it returns false and the
// reason.
bool Read(const std::vector<uint8_t>& bytes, AudioSamples& sound, std::string& error);

}  // namespace AudioDecoder
