#include "server/sample/places.h"

namespace game::server {
namespace {

constexpr Place all[] = {
    {"c01", "US", "base", -620, 160, "base", "money", 10, 0, 20000},
    {"c02", "US", "village", -470, -40, "normal", "money", 20, 0, 50000},
    {"c03", "", "mine", -330, 210, "normal", "material", 20, 0, 50000},
    {"c04", "", "tower", -240, 40, "normal", "atk", 30, 5, 0},
    {"c05", "", "village", -120, -190, "normal", "civilizationRes", 20, 0, 5000},
    {"c06", "", "castle", 0, 60, "normal", "weapon", 50, 0, 0},
    {"c07", "", "mine", 110, 240, "normal", "material", 20, 0, 80000},
    {"c08", "", "tower", 200, -60, "normal", "hp", 30, 5, 0},
    {"c09", "", "village", 320, 130, "normal", "money", 20, 0, 80000},
    {"c10", "", "castle", 400, -200, "normal", "gem", 50, 0, 100},
    {"c11", "RU", "village", 500, 60, "normal", "speed", 30, 10, 0},
    {"c12", "RU", "base", 640, 200, "base", "material", 10, 0, 20000},
    {"rally1", "", "rally", 20, -255, "rally", "honor", 0, 0, 0},
};

}  // namespace

std::span<const Place> places() { return all; }

}  // namespace game::server
