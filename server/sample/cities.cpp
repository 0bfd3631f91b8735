#include "server/sample/cities.h"

#include "server/sample/make.h"

namespace game::server {
namespace {

struct Place {
  std::string_view name;
  int latitude, longitude;
};
struct Country {
  std::string_view code, name,
      capitalId;  // if empty, the capital gets a generated id like the other cities
  Place places[5];
};

constexpr Country countries[] = {{"CN",
                                  "China",
                                  "a5b8f6b4-9274-4c7e-b816-35b776e160ee",
                                  {{"Beijing", 3990, 11640},
                                   {"Shanghai", 3123, 12147},
                                   {"Xi'an", 3434, 10894},
                                   {"Guangzhou", 2313, 11326},
                                   {"Chengdu", 3057, 10407}}},
                                 {"TW",
                                  "Taiwan",
                                  "94a32db2-76b9-4e32-92f7-0c164cce6864",
                                  {{"Taipei", 2503, 12157},
                                   {"Kaohsiung", 2263, 12030},
                                   {"Taichung", 2415, 12067},
                                   {"Tainan", 2299, 12021},
                                   {"Hualien", 2398, 12160}}},
                                 {"JP",
                                  "Japan",
                                  "ea708771-1956-47f8-898d-340f4a7eec35",
                                  {{"Tokyo", 3568, 13969},
                                   {"Osaka", 3469, 13550},
                                   {"Kyoto", 3501, 13577},
                                   {"Sapporo", 4306, 14135},
                                   {"Fukuoka", 3359, 13040}}},
                                 {"US",
                                  "United States",
                                  "311a2b66-b419-4a34-9184-6f676e158657",
                                  {{"Washington", 3890, -7704},
                                   {"New York", 4071, -7401},
                                   {"Los Angeles", 3405, -11824},
                                   {"Chicago", 4188, -8763},
                                   {"Houston", 2976, -9537}}},
                                 {"UK",
                                  "United Kingdom",
                                  "52abcab2-0336-4621-95fc-de57144c3fbe",
                                  {{"London", 5151, -13},
                                   {"Manchester", 5348, -224},
                                   {"Edinburgh", 5595, -319},
                                   {"Birmingham", 5248, -190},
                                   {"Cardiff", 5148, -318}}},
                                 {"FR",
                                  "France",
                                  "37162860-cb02-4f7f-94c1-cca0f169dcd1",
                                  {{"Paris", 4886, 235},
                                   {"Lyon", 4576, 484},
                                   {"Marseille", 4330, 537},
                                   {"Toulouse", 4360, 144},
                                   {"Nantes", 4722, -155}}},
                                 {"DE",
                                  "Germany",
                                  "",
                                  {{"Berlin", 5252, 1341},
                                   {"Hamburg", 5355, 999},
                                   {"Munich", 4814, 1158},
                                   {"Cologne", 5094, 696},
                                   {"Dresden", 5105, 1374}}},
                                 {"RU",
                                  "Russia",
                                  "9bc896f1-bbb2-4155-bcca-ebaa4d0cb6f1",
                                  {{"Moscow", 5576, 3762},
                                   {"Saint Petersburg", 5993, 3034},
                                   {"Novosibirsk", 5503, 8292},
                                   {"Kazan", 5580, 4911},
                                   {"Vladivostok", 4312, 13189}}},
                                 {"ES",
                                  "Spain",
                                  "",
                                  {{"Madrid", 4042, -370},
                                   {"Barcelona", 4139, 217},
                                   {"Seville", 3739, -598},
                                   {"Valencia", 3947, -38},
                                   {"Bilbao", 4326, -293}}},
                                 {"IT",
                                  "Italy",
                                  "",
                                  {{"Rome", 4190, 1250},
                                   {"Milan", 4546, 919},
                                   {"Naples", 4085, 1427},
                                   {"Venice", 4544, 1232},
                                   {"Palermo", 3812, 1336}}},
                                 {"GR",
                                  "Greece",
                                  "",
                                  {{"Athens", 3798, 2373},
                                   {"Thessaloniki", 4064, 2294},
                                   {"Patras", 3825, 2173},
                                   {"Heraklion", 3534, 2514},
                                   {"Sparta", 3707, 2243}}},
                                 {"TR",
                                  "Turkey",
                                  "",
                                  {{"Ankara", 3993, 3286},
                                   {"Istanbul", 4101, 2898},
                                   {"Izmir", 3842, 2714},
                                   {"Antalya", 3690, 3070},
                                   {"Trabzon", 4100, 3972}}},
                                 {"IN",
                                  "India",
                                  "",
                                  {{"New Delhi", 2861, 7721},
                                   {"Mumbai", 1908, 7288},
                                   {"Kolkata", 2257, 8836},
                                   {"Chennai", 1308, 8027},
                                   {"Jaipur", 2691, 7579}}},
                                 {"MN",
                                  "Mongolia",
                                  "",
                                  {{"Ulaanbaatar", 4789, 10691},
                                   {"Darkhan", 4949, 10592},
                                   {"Erdenet", 4903, 10408},
                                   {"Khovd", 4801, 9164},
                                   {"Choibalsan", 4807, 11453}}},
                                 {"EG",
                                  "Egypt",
                                  "",
                                  {{"Cairo", 3004, 3124},
                                   {"Alexandria", 3120, 2992},
                                   {"Luxor", 2569, 3264},
                                   {"Aswan", 2409, 3290},
                                   {"Port Said", 3126, 3228}}},
                                 {"SA",
                                  "Saudi Arabia",
                                  "",
                                  {{"Riyadh", 2471, 4668},
                                   {"Jeddah", 2149, 3919},
                                   {"Dammam", 2643, 5010},
                                   {"Tabuk", 2838, 3657},
                                   {"Abha", 1822, 4251}}}};

// The order of bonuses shifts by one after each dozen cities: otherwise the holder of every twelfth city
// would have only one kind of bonus.
std::vector<City> makeCities() {
  constexpr int kinds = 12;
  std::vector<City> all;
  for (const auto& country : countries)
    for (int k = 0; k < 5; ++k) {
      const auto& place = country.places[k];
      const int number = int(all.size());
      const auto id = k == 0 && !country.capitalId.empty()
                          ? std::string(country.capitalId)
                          : idFromText(std::string(country.code) + "/" + std::string(place.name));
      all.push_back({id, std::string(place.name), std::string(country.code), place.latitude, place.longitude,
                     5 - k, k < 3, (number + number / kinds) % kinds + 1});
    }
  return all;
}

}  // namespace

std::span<const Nation> nations() {
  static const auto all = [] {
    std::vector<Nation> made;
    for (const auto& country : countries)
      made.push_back({std::string(country.code), std::string(country.name)});
    return made;
  }();
  return all;
}

std::span<const City> cities() {
  static const auto all = makeCities();
  return all;
}

const City* cityById(std::string_view id) {
  const auto found =
      std::find_if(cities().begin(), cities().end(), [&](const City& city) { return city.id == id; });
  return found == cities().end() ? nullptr : &*found;
}

const City& capitalOf(std::string_view nation) {
  const auto found =
      std::find_if(cities().begin(), cities().end(), [&](const City& city) { return city.nation == nation; });
  return found == cities().end() ? cities().front() : *found;
}

bool isNation(std::string_view code) {
  return std::any_of(nations().begin(), nations().end(),
                     [&](const Nation& nation) { return nation.code == code; });
}

std::string nationOfLanguage(std::string_view language) {
  if (language == "AR") return "SA";
  return language != "EN" && isNation(language) ? std::string(language) : "US";
}

std::vector<std::pair<std::string, std::string>> dataFiles() {
  auto hash = obj(), order = arr(), names = obj(), major = obj(), capitals = obj();
  for (const auto& nation : nations()) {
    order.Add(nation.code);
    names.SetField(nation.code, obj({{"na", nation.name}}));
    major.SetField(nation.code, arr());
    capitals.SetField(nation.code, capitalOf(nation.code).id);
  }
  for (const auto& city : cities()) {
    hash.SetField(city.id, obj({{"na", city.name},
                                {"co", city.nation},
                                {"la", city.latitude},
                                {"lo", city.longitude},
                                {"st", city.star},
                                {"st2", city.major ? 10 : 11},
                                {"buf", city.bonus}}));
    if (city.major) major[city.nation].Add(city.id);
  }
  return {{"citiesHash", hash.ToString()},
          {"countriesArray", order.ToString()},
          {"countriesHash", names.ToString()},
          {"countryCityMap", major.ToString()},
          {"countryCapitalMap", capitals.ToString()}};
}

}  // namespace game::server
