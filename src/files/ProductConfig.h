// Which product of the family the library runs as. Read once from "product.cfg" in the configuration directory of the
// environment registry; without that file the product is "Undefined" and has neither an analysis nor a market.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "files/COItem.h"

class ProductConfig {
 public:
  explicit ProductConfig(const std::string& directory);

  const std::string& getName() const { return name_; }
  std::string getProductVersion() const;
  bool isBeta() const { return isTrue("beta"); }
  bool isQuorvaneProduct() const { return name_.find("Quorvane") != std::string::npos; }  // the main product
  bool isSolvairProduct() const { return name_.find("Solvair") != std::string::npos; }    // for rooms

  // Bits of `ProductMode.h`; 0 where the file names none.
  std::uint32_t getAnalysis() const;
  std::uint32_t getMarket() const;
  // In memory only, and only where the file names an analysis.
  void setAnalysis(std::uint32_t mask);

  // By the type code of an attribute object.
  bool isAttributeTypeAvailable(int typeCode) const;
  bool notRealiseCylinders() const { return isTrue("NotRealiseCylinders"); }
  bool notRealiseSlopingBlocks() const { return isTrue("NotRealiseSlopingBlocks"); }
  bool getConcentration() const { return isTrue("concentration"); }

  // The product's own defaults of the model, such as "ambientTemperature".
  std::optional<std::int32_t> getDefaultInt(std::string_view key) const { return getDefault<std::int32_t>(key); }
  std::optional<double> getDefaultDouble(std::string_view key) const { return getDefault<double>(key); }

 private:
  bool isTrue(std::string_view path) const;
  std::string getText(std::string_view path) const;
  template <typename T>
  std::optional<T> getDefault(std::string_view key) const {
    T value{};
    return root_->get("defaultValues." + std::string(key), value) ? std::optional(value) : std::nullopt;
  }

  std::unique_ptr<COItem> root_;  // never null
  std::string name_ = "Undefined";
};

// The product of this process, read at the first call.
ProductConfig& productConfig();
