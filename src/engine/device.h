#pragma once

#include <optional>
#include <string>

#include "engine/signal.h"

namespace engine {

enum class Orientation { landscape, portrait };

// The machine, its user's language and currency, and the end of the program.
class Device {
 public:
  std::string language() const;        // "de", "zh-TW"
  std::string currencyCode() const;    // "EUR"; empty when the system does not know
  std::string currencySymbol() const;  // "€"

  float hour() const;  // of the day, where the machine is: 13.5 is half past one
  void setHour(std::optional<float> hour) { hour_ = hour; }  // for tests: a fixed hour

  // Remembered only: the window stays as it is.
  Orientation orientation() const { return orientation_; }
  void setOrientation(Orientation orientation) { orientation_ = orientation; }

  // 0 plain .. 6 rich; scales the number of particles.
  int quality() const { return quality_; }
  void setQuality(int quality);

  // Ends the program after this frame.
  void quit() { quitting_ = true; }
  bool quitting() const { return quitting_; }

  // Fired when the player closes the window. With nothing connected to it, the program quits.
  Signal<> closeAsked;
  void askToClose();

 private:
  Orientation orientation_ = Orientation::landscape;
  int quality_ = 5;
  bool quitting_ = false;
  std::optional<float> hour_;
};

Device& device();

}  // namespace engine
