// Makes the sounds and the music of the game: every tone is computed here, nothing is recorded.
//   g++ -std=c++20 -O2 tools/make_sounds.cpp -o build/make_sounds && build/make_sounds assets/sounds
// Needs sox, which writes the .ogg files.
#include <algorithm>
#include <cmath>
#include <cstdint>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <functional>
#include <iostream>
#include <numbers>
#include <numeric>
#include <random>
#include <vector>

namespace {

constexpr double rate = 44100;
constexpr double turn = 2 * std::numbers::pi;

using Wave = std::vector<float>;

std::mt19937 dice(7);
double draw(double from, double to) { return std::uniform_real_distribution(from, to)(dice); }
int drawWhole(int from, int to) { return std::uniform_int_distribution(from, to)(dice); }

double hertz(double note) { return 440 * std::pow(2, (note - 69) / 12); }  // 69 is the a of a tuning fork

// Rises at once or over `attack` seconds, then fades so that a thousandth is left after `fade`.
double swell(double t, double attack, double fade) {
  return std::min(1.0, t / std::max(attack, 1e-4)) * std::exp(-6.9 * std::max(0.0, t - attack) / fade);
}

Wave sampled(double seconds, const std::function<double(double)>& at) {
  Wave wave(size_t(seconds * rate));
  for (size_t k = 0; k < wave.size(); ++k) wave[k] = float(at(double(k) / rate));
  return wave;
}

// A plucked string: a burst of noise that repeats in a loop, weaker and duller with each round.
Wave pluck(double note, double seconds, double brightness = 0.5) {
  const double period = rate / hertz(note) - 0.5;
  const auto length = size_t(period);
  const double rest = period - double(length);
  const double tuning = (1 - rest) / (1 + rest);
  Wave string(length);
  double soft = 0;
  for (float& sample : string) sample = float(soft += (draw(-1, 1) - soft) * brightness);
  const double middle = std::accumulate(string.begin(), string.end(), 0.0) / double(length);
  for (float& sample : string) sample -= float(middle);
  const double keep = std::pow(0.001, 1 / (hertz(note) * seconds));
  double last = 0, in = 0, out = 0;
  size_t place = 0;
  return sampled(seconds, [&](double) {
    const double now = string[place];
    const double damped = keep * (now + last) / 2;
    last = now;
    out = tuning * (damped - out) + in;
    in = damped;
    string[place] = float(out);
    place = (place + 1) % length;
    return now;
  });
}

// Metal rings at ratios that are no harmonics; high ones die first.
Wave bell(double note, double seconds, std::vector<double> ratios = {1, 2.76, 5.4, 8.93}) {
  return sampled(seconds, [&](double t) {
    double sum = 0;
    for (size_t k = 0; k < ratios.size(); ++k)
      sum += std::sin(turn * hertz(note) * ratios[k] * t) * swell(t, 0.002, seconds / (1 + 0.7 * double(k))) /
             (1 + double(k));
    return sum / 2;
  });
}

Wave gong(double note, double seconds) {
  return bell(note, seconds, {1, 1.48, 1.91, 2.36, 2.71, 3.29, 4.1, 5.3});
}
Wave blade(double note, double seconds) { return bell(note, seconds, {1, 1.34, 1.87, 2.43, 3.17, 4.21}); }

// A skin that is struck: its tone falls while it fades.
Wave drum(double from, double to, double seconds) {
  double angle = 0;
  return sampled(seconds, [&](double t) {
    angle += turn * (to + (from - to) * std::exp(-t * 30)) / rate;
    return std::sin(angle) * swell(t, 0.001, seconds) + draw(-1, 1) * 0.25 * swell(t, 0.0005, 0.03);
  });
}

// Wind: noise around a pitch that moves from one frequency to the other.
Wave air(double fromHertz, double toHertz, double seconds, double attack, double width = 0.6) {
  double low = 0, band = 0;
  return sampled(seconds, [&](double t) {
    const double hz = fromHertz * std::pow(toHertz / fromHertz, t / seconds);
    const double step = 2 * std::sin(std::numbers::pi * std::min(hz, rate / 7) / rate);
    low += step * band;
    band += step * (draw(-1, 1) - low - width * band);
    return band * swell(t, attack, seconds - attack);
  });
}

// Brass: the louder, the brighter.
Wave horn(double note, double seconds) {
  return sampled(seconds, [&](double t) {
    const double loud = std::min({1.0, t / 0.06, (seconds - t) / 0.12});
    const double angle = turn * hertz(note) * t + 0.06 * std::sin(turn * 5 * t);
    double sum = 0;
    for (int k = 1; k <= 12; ++k) sum += std::sin(angle * k) * std::pow(0.35 + 0.4 * loud, k);
    return sum * loud * 0.6;
  });
}

// An engine that comes, passes and goes: its pitch falls as it passes.
Wave aircraft(double seconds) {
  double angle = 0;
  return sampled(seconds, [&](double t) {
    const double way = 2 * t / seconds - 1;  // -1 .. 1, beside the listener at 0
    angle += turn * (78 - 12 * std::tanh(4 * way)) / rate;
    double sum = 0;
    for (int k = 1; k <= 14; ++k)
      sum += std::sin(angle * k + 0.4 * std::sin(angle / 2)) / (k % 2 ? k : 2 * k);
    return sum * (0.75 + 0.25 * std::sin(angle / 4)) * std::exp(-5 * way * way);
  });
}

Wave flute(double note, double seconds) {
  return sampled(seconds, [&](double t) {
    const double loud = std::min({1.0, t / 0.09, (seconds - t) / 0.15});
    const double angle = turn * hertz(note) * t + 0.12 * std::sin(turn * 4.8 * t) * std::min(1.0, t);
    return (std::sin(angle) + 0.22 * std::sin(2 * angle) + 0.08 * std::sin(3 * angle) + 0.03 * draw(-1, 1)) *
           loud * 0.6;
  });
}

// Voices of a crowd: many throats, each with its own pitch and moment.
Wave crowd(double seconds) {
  Wave all(size_t(seconds * rate));
  for (int man = 0; man < 24; ++man) {
    const double note = draw(47, 60), late = draw(0, 0.12), wobble = draw(4, 7);
    double first = 0, firstSpeed = 0, second = 0, secondSpeed = 0, phase = 0;
    for (size_t k = 0; k < all.size(); ++k) {
      const double t = double(k) / rate - late;
      if (t < 0) continue;
      phase += hertz(note + 3 * std::min(1.0, t * 6) - 2 * t + 0.2 * std::sin(turn * wobble * t)) / rate;
      const double throat = 2 * (phase - std::floor(phase)) - 1;
      const auto ring = [&](double& place, double& speed, double hz) {
        const double step = turn * hz / rate;
        speed += step * (throat - place - 0.18 * speed);
        return place += step * speed;
      };
      const double sound =
          ring(first, firstSpeed, 650 - 150 * t) + 0.6 * ring(second, secondSpeed, 1700 - 300 * t);
      all[k] +=
          float(sound * std::min(1.0, t / 0.05) * std::clamp((seconds - 0.15 - t) / 0.5, 0.0, 1.0) / 24);
    }
  }
  return all;
}

// A sound effect or a tune, mixed from several waves.
class Piece {
 public:
  // In a piece that loops, sounds that last past the end go on at the beginning.
  explicit Piece(double seconds, bool loops = false) : wave_(size_t(seconds * rate)), loops_(loops) {}

  void add(double at, double loud, const Wave& part) {
    auto place = size_t(at * rate);
    for (const float sample : part) {
      if (place >= wave_.size() && !loops_) break;
      wave_[place++ % wave_.size()] += float(loud * sample);
    }
  }

  // The echo of a hall.
  void hall(double share) {
    const Wave dry = wave_;
    const int rounds = loops_ ? 2 : 1;  // the second round begins with the echo that the first has left
    for (const double milliseconds : {29.7, 37.1, 41.1, 43.7}) {
      Wave line(size_t(milliseconds * rate / 1000));
      double soft = 0;
      size_t place = 0;
      for (int round = 0; round < rounds; ++round)
        for (size_t k = 0; k < dry.size(); ++k) {
          const float heard = line[place];
          soft += (heard - soft) * 0.45;
          line[place] = float(dry[k] + soft * 0.8);
          place = (place + 1) % line.size();
          if (round + 1 == rounds) wave_[k] += float(heard * share / 4);
        }
    }
  }

  // Writes the file with sox, scaled so that the loudest sample is `peak`. The end fades out unless the piece
  // loops.
  void save(const std::filesystem::path& path, double peak, int quality) const {
    float most = 1e-6f;
    for (const float sample : wave_) most = std::max(most, std::abs(sample));
    std::filesystem::create_directories(path.parent_path());
    const std::string command = "sox -t raw -r 44100 -e signed -b 16 -c 1 - -r " +
                                std::string(loops_ ? "32000" : "44100") + " -C " + std::to_string(quality) +
                                " '" + path.string() + "'";
    FILE* sox = popen(command.c_str(), "w");
    if (!sox) throw std::runtime_error("sox is not there");
    const double fade = 0.02 * rate;
    for (size_t k = 0; k < wave_.size(); ++k) {
      const double end = loops_ ? 1 : std::min(1.0, double(wave_.size() - k) / fade);
      const auto sample = int16_t(std::lround(32767 * peak * end * wave_[k] / most));
      fwrite(&sample, sizeof sample, 1, sox);
    }
    if (pclose(sox) != 0) throw std::runtime_error("sox could not write " + path.string());
  }

 private:
  Wave wave_;
  const bool loops_;
};

struct Effect {
  const char* name;
  double seconds;
  double peak;
  double echo;
  void (*play)(Piece&);
};

void coins(Piece& piece, double at, int count) {
  for (int k = 0; k < count; ++k)
    piece.add(at + k * 0.055 + draw(0, 0.03), draw(0.4, 1), blade(draw(98, 108), 0.35));
}

void steps(Piece& piece, int count) {
  for (int k = 0; k < count; ++k) {
    piece.add(k * 0.32, 0.9, drum(95, 60, 0.16));
    for (int man = 0; man < 5; ++man) piece.add(k * 0.32 + draw(0, 0.04), 0.35, air(900, 400, 0.09, 0.005));
  }
}

const Effect effects[] = {
    {"click", 0.09, 0.5, 0,
     [](Piece& p) {
       p.add(0, 0.8, drum(1500, 700, 0.05));
       p.add(0.004, 0.5, pluck(88, 0.08, 0.8));
     }},
    {"open", 0.4, 0.45, 0.3,
     [](Piece& p) {
       p.add(0, 0.35, air(500, 2400, 0.3, 0.12));
       for (int k = 0; k < 3; ++k) p.add(0.03 + k * 0.05, 0.6, pluck(67 + k * 5, 0.35));
     }},
    {"close", 0.35, 0.45, 0.3,
     [](Piece& p) {
       p.add(0, 0.35, air(2200, 450, 0.26, 0.04));
       for (int k = 0; k < 3; ++k) p.add(k * 0.05, 0.6, pluck(77 - k * 5, 0.3));
     }},
    {"success", 1.3, 0.6, 0.5,
     [](Piece& p) {
       const int notes[] = {72, 76, 79, 84};
       for (int k = 0; k < 4; ++k) {
         p.add(k * 0.09, 0.8, bell(notes[k], 1));
         p.add(k * 0.09, 0.5, pluck(notes[k] - 12, 0.8));
       }
     }},
    {"failure", 0.9, 0.55, 0.4,
     [](Piece& p) {
       p.add(0, 0.7, horn(55, 0.26));
       p.add(0.26, 0.8, horn(50, 0.5));
       p.add(0.26, 0.6, drum(110, 55, 0.4));
     }},
    {"coins", 0.9, 0.5, 0.2, [](Piece& p) { coins(p, 0, 9); }},
    {"building", 1.3, 0.6, 0.25,
     [](Piece& p) {
       for (const double at : {0.0, 0.28, 0.56}) {
         p.add(at, 0.9, drum(420, 190, 0.12));
         p.add(at, 0.35, blade(83, 0.3));
       }
       p.add(0.84, 1, drum(160, 70, 0.35));
     }},
    {"harvest", 0.8, 0.5, 0.3,
     [](Piece& p) {
       for (int k = 0; k < 4; ++k) p.add(k * 0.07, 0.35, air(3500, 5500, 0.1, 0.02));
       const int notes[] = {74, 76, 79, 81, 86};
       for (int k = 0; k < 5; ++k) p.add(0.08 + k * 0.06, 0.6, pluck(notes[k], 0.5, 0.7));
     }},
    {"alert", 1.3, 0.65, 0.4,
     [](Piece& p) {
       for (const double at : {0.0, 0.5}) {
         p.add(at, 0.8, horn(62, 0.2));
         p.add(at + 0.2, 0.9, horn(69, 0.28));
       }
       p.add(0, 0.4, bell(81, 1.2));
     }},
    {"march", 2.2, 0.6, 0.25, [](Piece& p) { steps(p, 6); }},
    {"battle", 2.2, 0.7, 0.4,
     [](Piece& p) {
       p.add(0, 0.5, crowd(2));
       for (const double at : {0.0, 0.3, 0.45, 0.6, 1.0}) p.add(at, 0.9, drum(130, 52, 0.45));
       for (const double at : {0.35, 0.7, 0.95, 1.2, 1.5}) p.add(at, 0.5, blade(draw(84, 92), 0.5));
     }},
    {"explosion", 1.8, 0.8, 0.5,
     [](Piece& p) {
       p.add(0, 1, drum(120, 32, 1.2));
       p.add(0, 1.2, air(1800, 70, 1.6, 0.005, 1.2));
     }},
    {"arrow", 0.45, 0.45, 0.1,
     [](Piece& p) {
       p.add(0, 0.6, pluck(50, 0.2, 0.9));
       p.add(0.02, 0.8, air(3800, 1400, 0.3, 0.05, 0.3));
       p.add(0.32, 0.7, drum(500, 200, 0.1));
     }},
    {"chestOpen", 1.7, 0.6, 0.5,
     [](Piece& p) {
       p.add(0, 0.8, drum(300, 120, 0.14));
       p.add(0.05, 0.3, air(300, 900, 0.35, 0.2, 0.2));
       const int notes[] = {74, 79, 83, 86, 91, 95};
       for (int k = 0; k < 6; ++k) p.add(0.3 + k * 0.07, 0.6, bell(notes[k], 1));
       coins(p, 0.55, 8);
     }},
    {"councilClip", 3, 0.6, 0.5,
     [](Piece& p) {
       p.add(0, 1, gong(45, 3));
       p.add(0, 0.5, drum(90, 50, 0.6));
     }},
    {"battleOpen", 1.7, 0.7, 0.5,
     [](Piece& p) {
       p.add(0, 1, drum(120, 48, 0.7));
       p.add(0.12, 0.6, horn(50, 0.3));
       p.add(0.42, 0.7, horn(57, 0.9));
       p.add(0.42, 0.5, horn(62, 0.9));
       p.add(0.42, 0.9, drum(120, 48, 0.7));
     }},
    {"sel_gate", 1, 0.6, 0.4,
     [](Piece& p) {
       for (int k = 0; k < 7; ++k) p.add(k * 0.05, 0.25, blade(draw(80, 86), 0.12));
       p.add(0.38, 1, drum(200, 65, 0.4));
     }},
    {"sel_fortress", 1.1, 0.6, 0.5,
     [](Piece& p) {
       p.add(0, 1, drum(140, 45, 0.5));
       p.add(0, 0.5, air(700, 150, 0.4, 0.005));
       p.add(0.1, 0.4, horn(45, 0.8));
     }},
    {"sel_drum", 0.9, 0.65, 0.4,
     [](Piece& p) {
       for (const double at : {0.0, 0.15, 0.3}) p.add(at, at < 0.3 ? 0.7 : 1, drum(170, 80, 0.45));
     }},
    {"sel_cheer", 1.2, 0.6, 0.35, [](Piece& p) { p.add(0, 1, crowd(1.1)); }},
    {"sel_barracks", 1, 0.55, 0.35,
     [](Piece& p) {
       p.add(0, 0.5, air(2500, 6500, 0.25, 0.15, 0.2));
       p.add(0.16, 0.7, blade(90, 0.7));
       p.add(0.1, 0.6, drum(150, 70, 0.3));
     }},
    {"aircraft", 5, 0.6, 0.2, [](Piece& p) { p.add(0, 1, aircraft(5)); }},
};

// A melody moves over a scale in small steps. Its first phrase is repeated, so that listeners recognise it.
struct Tune {
  const char* name;
  double beat;             // seconds
  std::vector<int> scale;  // steps above the ground note
  int ground;
  std::vector<std::vector<int>> chords;  // one a bar, as steps above the ground note
  bool drums;
};

const Tune tunes[] = {
    // A quiet day in the city.
    {"city", 0.72, {0, 2, 4, 7, 9}, 62, {{0, 7, 16}, {9, 16, 24}, {5, 12, 21}, {7, 14, 23}}, false},
    // Lamps are lit, the watch goes round.
    {"evening", 0.8, {0, 3, 5, 7, 10}, 57, {{0, 7, 15}, {8, 15, 24}, {3, 10, 19}, {10, 17, 26}}, false},
    // Armies are on the roads.
    {"campaign", 0.5, {0, 2, 3, 5, 7, 10}, 57, {{0, 7, 12}, {0, 7, 15}, {10, 17, 22}, {8, 15, 24}}, true},
};

struct Note {
  int half, halves, step;  // the half beat at which it begins, and how many it lasts
};

std::vector<Note> phrase(int length) {
  std::vector<Note> notes;
  int step = drawWhole(3, 6);
  for (int half = 0; half < length * 2;) {
    const int longest = half + 4 >= length * 2 ? length * 2 - half : 4;
    const int halves = std::min(longest, half % 2 ? 1 : std::vector{1, 2, 2, 3, 4}[size_t(drawWhole(0, 4))]);
    if (drawWhole(0, 6) > 0) notes.push_back({half, halves, step});
    step = std::clamp(step + std::vector{-2, -1, -1, 1, 1, 2}[size_t(drawWhole(0, 5))], 0, 9);
    half += halves;
  }
  return notes;
}

void compose(const Tune& tune, const std::filesystem::path& folder) {
  constexpr int bars = 16;
  const double bar = 4 * tune.beat;
  Piece piece(bars * bar, true);
  const auto note = [&](int step) {
    const int size = int(tune.scale.size());
    return tune.ground + 12 * (step / size) + tune.scale[size_t(step % size)];
  };
  const std::vector<Note> first = phrase(16), second = phrase(16);
  for (int part = 0; part < 4; ++part)
    for (const auto& [half, halves, step] : part == 2 ? second : first) {
      const double at = part * 4 * bar + half * tune.beat / 2, length = halves * tune.beat / 2;
      if (part % 2 == 1) piece.add(at, 0.22, flute(note(step), length + 0.15));
      piece.add(at + draw(0, 0.012), 0.42, pluck(note(step), 1.8, 0.4));
    }
  for (int k = 0; k < bars; ++k) {
    const auto& chord = tune.chords[size_t(k) % tune.chords.size()];
    piece.add(k * bar, 0.5, pluck(tune.ground - 24 + chord[0], 3, 0.25));
    for (int beat = 0; beat < 8; ++beat)
      piece.add(k * bar + beat * tune.beat / 2 + draw(0, 0.015), draw(0.1, 0.17),
                pluck(tune.ground - 12 + chord[size_t(beat % 4 == 3 ? 1 : beat % 4)], 1.5, 0.3));
    for (const int step : chord) piece.add(k * bar, 0.035, flute(tune.ground - 12 + step, bar + 0.3));
    if (!tune.drums) continue;
    for (const double beat : {0.0, 1.5, 2.0, 3.0, 3.5})
      piece.add(k * bar + beat * tune.beat, beat == 0 ? 0.4 : 0.22, drum(110, 55, 0.4));
  }
  piece.hall(0.9);
  piece.save(folder / (std::string(tune.name) + ".ogg"), 0.6, 0);
}

}  // namespace

int main(int count, char** arguments) try {
  const std::filesystem::path folder =
      std::filesystem::path(count > 1 ? arguments[1] : "assets/sounds") / "Audio";
  for (const auto& effect : effects) {
    Piece piece(effect.seconds);
    effect.play(piece);
    piece.hall(effect.echo);
    piece.save(folder / "Effects" / (std::string(effect.name) + ".ogg"), effect.peak, 3);
  }
  for (const auto& tune : tunes) compose(tune, folder);
} catch (const std::exception& fault) {
  std::cerr << fault.what() << "\n";
  return 1;
}
