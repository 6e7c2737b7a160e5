/*
 * Reads the product's settings into a tree at construction and answers later questions from that
 * tree. A tree is there even when nothing could be read, so the getters need no check and fall
 * back to defaults of their own. The name is taken out of the tree once, while the analysis may
 * still be changed in memory.
 */
#include "files/ProductConfig.h"

#include "base/EnvironmentSetup.h"
#include "base/ModelMessageSink.h"
#include "files/CompositeFile.h"
#include "files/OSFile.h"
#include "files/Paths.h"
#include "files/ProductMode.h"

namespace {

constexpr unsigned missingVariable = 3, unreadableConfig = 7;

std::unique_ptr<COItem> readProduct(const std::string& directory) {
  // An unset directory is reported; a path that is set but is no directory gives the empty tree
  // without a message.
  if (directory.empty()) {
    ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, missingVariable, "ZYNPRODUCTCONFIG");
  } else if (OSFile(directory).isDirectory()) {
    CompositeFile file = readCompositeFile(joinPath(directory, "product.cfg"), CompositeForm::binary);
    if (!file.ok) {
      ModelMessageSink::post(ModelMessageSink::configuration, ModelMessageSink::error, unreadableConfig,
                             "Product config file");
    }
    // A tree that came with a failed read is still used.
    if (file.root) return std::move(file.root);
  }
  return std::make_unique<COComposite>();
}

}  // namespace

ProductConfig::ProductConfig(const std::string& directory) : root_(readProduct(directory)) {
  root_->get("name", name_);
}

std::string ProductConfig::getText(std::string_view path) const {
  std::string text;
  root_->get(path, text);
  return text;
}

bool ProductConfig::isTrue(std::string_view path) const {
  bool value = false;
  // Both have to hold: an entry that is missing counts as false.
  return root_->get(path, value) && value;
}

std::string ProductConfig::getProductVersion() const {
  std::string version = "Undefined";
  root_->get("productVersion", version);
  return version;
}

std::uint32_t ProductConfig::getAnalysis() const {
  const std::string analysis = getText("analysis");
  // The spelling has to match exactly: "EM" gives 2, "em" gives 0.
  return analysis == "Thermal" ? thermalAnalysis : analysis == "EM" ? emAnalysis : 0;
}

std::uint32_t ProductConfig::getMarket() const {
  const std::string market = getText("market");
  return market == "Electronics" ? electronicsMarket : market == "HVAC" ? hvacMarket : 0;
}

void ProductConfig::setAnalysis(std::uint32_t mask) {
  // Thermal is asked first, so a mask of 3 stores "Thermal"; a mask with neither bit changes
  // nothing.
  if (mask & thermalAnalysis) {
    root_->set("analysis", "Thermal");
  } else if (mask & emAnalysis) {
    root_->set("analysis", "EM");
  }
}

bool ProductConfig::isAttributeTypeAvailable(int typeCode) const {
  switch (typeCode) {
    case 15:
      return isSolvairProduct();  // occupancy
    case 16:                      // electromagnetic output, source, circuit, circuit element, field component
    case 17:
    case 18:
    case 19:
    case 21:
      return false;
    default:
      return true;
  }
}

ProductConfig& productConfig() {
  // The environment is asked at the first call; a directory set later has no effect.
  static ProductConfig config(EnvironmentSetup::instance().getValue(EnvironmentSetup::configDirectory));
  return config;
}
