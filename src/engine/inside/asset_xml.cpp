#include "engine/inside/asset_xml.h"

#include "engine/files.h"
#include "engine/log.h"

namespace engine {

AssetXml::AssetXml(std::string name) : AssetXml(name, assetText(name)) {}

AssetXml::AssetXml(std::string name, std::string text) : name_(std::move(name)), text_(std::move(text)) {
  const auto result = document_.load_buffer(text_.data(), text_.size());
  if (!result) reportAt(result.offset, result.description());
}

void AssetXml::report(pugi::xml_node where, std::string_view fault) const {
  reportAt(where.offset_debug(), fault);
}

void AssetXml::expectOnly(pugi::xml_node node, const std::vector<std::string_view>& attributes) const {
  for (const auto attribute : node.attributes())
    if (std::find(attributes.begin(), attributes.end(), attribute.name()) == attributes.end())
      report(node, "<" + std::string(node.name()) + "> knows no \"" + attribute.name() + "\"");
}

void AssetXml::reportAt(ptrdiff_t offset, std::string_view fault) const {
  const auto end = text_.begin() + std::clamp(offset, ptrdiff_t(0), ptrdiff_t(text_.size()));
  const auto line = 1 + std::count(text_.begin(), end, '\n');
  reportFault(name_ + ":" + std::to_string(line), fault);
}

}  // namespace engine
