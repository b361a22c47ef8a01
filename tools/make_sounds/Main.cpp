// make_sounds FOLDER: makes the program's own sounds, as packed files. Each is a sum of sliding tones and of noise
// without its heights.

#include <cmath>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <numbers>
#include <vector>

#include "engine/audio/AudioClip.h"
#include "engine/base/Random.h"

namespace {

constexpr int kRate = 22050;

// Sets in at once and dies away. `from` and `to` are the pitch of a tone or the highest one left in noise, in Hz.
struct Part {
  enum Kind { Tone, Noise } kind;
  float start, length;  // seconds
  float volume;
  float from, to;
};

struct Sound {
  const char* name;
  std::vector<Part> parts;
};

const Sound kSounds[] = {
    {"Tap", {{Part::Tone, 0, 0.07f, 0.4f, 1300, 900}, {Part::Noise, 0, 0.01f, 0.3f, 6000, 2000}}},
    {"Step", {{Part::Noise, 0, 0.16f, 1, 700, 150}, {Part::Noise, 0.03f, 0.06f, 0.15f, 5000, 2500}}},
    {"Shot",
     {{Part::Noise, 0, 0.03f, 0.9f, 10000, 6000},
      {Part::Noise, 0, 0.6f, 1.2f, 4000, 200},
      {Part::Tone, 0, 0.2f, 0.7f, 170, 45}}},
    {"Reload",
     {{Part::Noise, 0, 0.05f, 0.6f, 6000, 2500},
      {Part::Tone, 0, 0.05f, 0.15f, 2300, 2200},
      {Part::Noise, 0.45f, 0.14f, 0.35f, 2500, 5000},
      {Part::Noise, 0.75f, 0.07f, 0.9f, 5000, 1500},
      {Part::Tone, 0.75f, 0.08f, 0.15f, 1700, 1650}}},
    {"Hit", {{Part::Noise, 0, 0.12f, 1, 1800, 300}, {Part::Tone, 0, 0.14f, 0.6f, 210, 70}}},
    {"Click", {{Part::Noise, 0, 0.025f, 0.5f, 7000, 3000}, {Part::Tone, 0, 0.03f, 0.2f, 2600, 2200}}},
    {"Rustle", {{Part::Noise, 0, 0.18f, 0.35f, 1500, 3500}, {Part::Noise, 0.12f, 0.04f, 0.3f, 5000, 2500}}},
    {"Impact", {{Part::Noise, 0, 0.09f, 1, 6000, 800}, {Part::Tone, 0, 0.05f, 0.2f, 900, 300}}},
    {"Siren",
     {{Part::Tone, 0, 2.4f, 0.5f, 280, 620},
      {Part::Tone, 0, 2.4f, 0.15f, 560, 1240},
      {Part::Tone, 1.1f, 2.4f, 0.5f, 620, 440},
      {Part::Tone, 1.8f, 2.4f, 0.5f, 360, 640},
      {Part::Tone, 1.8f, 2.4f, 0.15f, 720, 1280},
      {Part::Tone, 2.9f, 3, 0.5f, 640, 260}}},
    {"Whistle", {{Part::Tone, 0, 0.25f, 0.5f, 1900, 2900}, {Part::Tone, 0.2f, 0.45f, 0.5f, 2900, 2300}}},
    {"StepMetal",
     {{Part::Noise, 0, 0.12f, 0.8f, 2200, 300},
      {Part::Tone, 0, 0.26f, 0.16f, 410, 395},
      {Part::Tone, 0, 0.17f, 0.1f, 1070, 1050}}},
    {"StepWood", {{Part::Noise, 0, 0.14f, 0.9f, 1000, 200}, {Part::Tone, 0, 0.11f, 0.4f, 170, 105}}},
    // Drops into a puddle, over and over.
    {"Drips",
     {{Part::Tone, 0, 0.09f, 0.5f, 700, 1500},
      {Part::Tone, 1.3f, 0.07f, 0.35f, 900, 1900},
      {Part::Tone, 2.1f, 0.1f, 0.5f, 600, 1300},
      {Part::Tone, 3.7f, 0.08f, 0.4f, 800, 1700},
      {Part::Noise, 4.9f, 0.1f, 0, 100, 100}}},
    // A joint that jams.
    {"Creak",
     {{Part::Tone, 0, 0.3f, 0.3f, 520, 380},
      {Part::Tone, 0, 0.3f, 0.2f, 1130, 790},
      {Part::Noise, 0, 0.28f, 0.5f, 900, 2600},
      {Part::Noise, 0.24f, 0.06f, 0.8f, 4000, 900}}},
    {"PistolShot",
     {{Part::Noise, 0, 0.02f, 0.9f, 10000, 7000},
      {Part::Noise, 0, 0.32f, 1, 5500, 500},
      {Part::Tone, 0, 0.12f, 0.6f, 260, 90}}},
    // A cartridge that is taken from a pocket and pressed into a tube.
    {"LoadCartridge",
     {{Part::Tone, 0.38f, 0.06f, 0.25f, 620, 480},
      {Part::Tone, 0.42f, 0.03f, 0.35f, 2500, 1500},
      {Part::Tone, 0.44f, 0.07f, 0.25f, 1150, 980}}},
    {"SilencedShot", {{Part::Noise, 0, 0.14f, 0.8f, 2600, 500}, {Part::Tone, 0, 0.05f, 0.25f, 320, 140}}},
    {"Swing", {{Part::Noise, 0, 0.08f, 0.25f, 700, 2600}, {Part::Noise, 0.06f, 0.16f, 0.6f, 3200, 500}}},
    // One stroke to and fro, which the next one can follow after half a second.
    {"Grinder",
     {{Part::Noise, 0, 0.5f, 0.5f, 5200, 3600},
      {Part::Tone, 0, 0.5f, 0.25f, 230, 210},
      {Part::Tone, 0, 0.5f, 0.1f, 2700, 2500},
      {Part::Noise, 0.25f, 0.5f, 0.5f, 3600, 5200},
      {Part::Tone, 0.25f, 0.5f, 0.25f, 210, 230}}},
    {"Ratchet",
     {{Part::Noise, 0, 0.02f, 0.4f, 7000, 3000},
      {Part::Tone, 0, 0.03f, 0.12f, 1900, 1700},
      {Part::Noise, 0.09f, 0.02f, 0.4f, 7000, 3000},
      {Part::Tone, 0.09f, 0.03f, 0.12f, 1900, 1700},
      {Part::Noise, 0.18f, 0.02f, 0.4f, 7000, 3000},
      {Part::Tone, 0.18f, 0.03f, 0.12f, 1900, 1700},
      {Part::Noise, 0.27f, 0.02f, 0.4f, 7000, 3000},
      {Part::Tone, 0.27f, 0.03f, 0.12f, 1900, 1700}}},
    // A pipe that gives way, and what streams out of it.
    {"Burst",
     {{Part::Noise, 0, 0.5f, 1.4f, 3000, 150},
      {Part::Tone, 0, 0.6f, 0.6f, 90, 40},
      {Part::Tone, 0.05f, 0.9f, 0.25f, 640, 610},
      {Part::Noise, 0.2f, 5, 0.7f, 7000, 1200}}},
    // A bullet on sheet metal.
    {"Clang",
     {{Part::Tone, 0, 0.04f, 0.45f, 1500, 300},
      {Part::Tone, 0, 0.35f, 0.22f, 1840, 1820},
      {Part::Tone, 0, 0.25f, 0.18f, 2930, 2900},
      {Part::Tone, 0, 0.15f, 0.14f, 4710, 4650}}},
};

class LowPass {
 public:
  float Next(float value, float highest) {
    const float share = 1 - std::exp(-2 * std::numbers::pi_v<float> * highest / kRate);
    for (float& stage : _stages) value = stage += (value - stage) * share;
    return value;
  }

 private:
  float _stages[2] = {};
};

float Noise(engine::Random& random) {
  return static_cast<float>(random.NextDouble() * 2 - 1);
}

void Add(const Part& part, engine::Random& random, std::vector<float>& sum) {
  const auto first = static_cast<size_t>(part.start * kRate), count = static_cast<size_t>(part.length * kRate);
  sum.resize(std::max(sum.size(), first + count));
  LowPass filter;
  float phase = 0;
  for (size_t i = 0; i < count; ++i) {
    const float way = static_cast<float>(i) / static_cast<float>(count);
    const float pitch = part.from * std::pow(part.to / part.from, way);
    phase += 2 * std::numbers::pi_v<float> * pitch / kRate;
    const float value = part.kind == Part::Tone ? std::sin(phase) : filter.Next(Noise(random), pitch);
    const float onset = std::min(static_cast<float>(i) / (0.001f * kRate), 1.0f);
    sum[first + i] += value * part.volume * onset * (1 - way) * (1 - way);
  }
}

// Air or gas that streams, and comes and goes.
struct Stream {
  const char* name;
  float pitch;            // in Hz, doubled at its strongest
  float hiss, hissPitch;  // the volume and the highest pitch of what is above
  float gusts;            // in a loop; a whole number
};

const Stream kStreams[] = {{"Flame", 140, 0.1f, 900, 13}, {"Gas", 900, 0.5f, 6000, 3}};

// The end runs into the start, so that it can go on for ever.
std::vector<float> MakeStream(const Stream& stream, engine::Random& random) {
  constexpr size_t kLength = 8 * kRate, kOverlap = kRate;
  std::vector<float> sum(kLength + kOverlap);
  LowPass low, high;
  for (size_t i = 0; i < sum.size(); ++i) {
    const float turn = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / kLength * stream.gusts;
    const float gust = 0.6f + 0.25f * std::sin(turn) + 0.15f * std::sin(3 * turn);
    sum[i] = low.Next(Noise(random), stream.pitch + stream.pitch * gust) * gust +
             high.Next(Noise(random), stream.hissPitch) * stream.hiss * gust;
  }
  for (size_t i = 0; i < kOverlap; ++i) {
    const float way = static_cast<float>(i) / kOverlap;
    sum[i] = sum[i] * std::sqrt(way) + sum[kLength + i] * std::sqrt(1 - way);
  }
  sum.resize(kLength);
  return sum;
}

// An electric lamp: the mains and what resonates with it. Whole turns, so that it can go on for ever.
std::vector<float> MakeHum() {
  std::vector<float> sum(2 * kRate);
  for (size_t i = 0; i < sum.size(); ++i) {
    const float turn = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / kRate;
    const float flicker = 1 + 0.1f * std::sin(3 * turn);
    sum[i] = (0.2f * std::sin(100 * turn) + 0.08f * std::sin(200 * turn) + 0.05f * std::sin(300 * turn) +
              0.03f * std::sin(600 * turn)) *
             flicker;
  }
  return sum;
}

// Pumps: their motor, and four strokes a second. Whole turns, so that they can go on for ever.
std::vector<float> MakePumps() {
  std::vector<float> sum(2 * kRate);
  for (size_t i = 0; i < sum.size(); ++i) {
    const float turn = 2 * std::numbers::pi_v<float> * static_cast<float>(i) / kRate;
    const float stroke = std::pow(0.5f + 0.5f * std::sin(4 * turn), 4.0f);
    sum[i] = 0.12f * std::sin(48 * turn) + 0.06f * std::sin(144 * turn) +
             stroke * (0.4f * std::sin(62 * turn) + 0.12f * std::sin(310 * turn));
  }
  return sum;
}

bool Write(const std::filesystem::path& path, const std::vector<float>& sum) {
  std::vector<int16_t> samples;
  for (float value : sum) samples.push_back(static_cast<int16_t>(std::clamp(value, -1.0f, 1.0f) * 32767));
  const std::vector<uint8_t> bytes = engine::AudioClip(1, kRate, std::move(samples)).Pack();
  std::ofstream file(path, std::ios::binary);
  file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
  return file.flush().good();
}

}  // namespace

int main(int argc, char** argv) {
  if (argc != 2) {
    std::fputs("make_sounds FOLDER\n", stderr);
    return 2;
  }
  const std::filesystem::path folder = argv[1];
  std::filesystem::create_directories(folder);
  engine::Random random(1);
  const Stream wind = {"Ambience", 250, 0.06f, 2000, 1};
  bool isWritten = Write(folder / "Ambience.sound", MakeStream(wind, random)) && Write(folder / "Hum.sound", MakeHum());
  for (const Sound& sound : kSounds) {
    std::vector<float> sum;
    for (const Part& part : sound.parts) Add(part, random, sum);
    isWritten &= Write(folder / (std::string(sound.name) + ".sound"), sum);
  }
  isWritten &= Write(folder / "Pumps.sound", MakePumps());
  for (const Stream& stream : kStreams)
    isWritten &= Write(folder / (std::string(stream.name) + ".sound"), MakeStream(stream, random));
  if (!isWritten) std::fprintf(stderr, "Can't write all sounds to %s\n", argv[1]);
  return isWritten ? 0 : 1;
}
