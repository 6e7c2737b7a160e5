// Gives the process a locale with a decimal comma while it lives.
#pragma once

#include <locale.h>

#include <locale>

class DecimalComma {
 public:
  DecimalComma() : before_(std::locale::global(std::locale(std::locale::classic(), new Comma))) {
    setlocale(LC_ALL, "de_DE.UTF-8");  // for the C library, where that locale is installed
  }
  DecimalComma(const DecimalComma&) = delete;
  DecimalComma& operator=(const DecimalComma&) = delete;
  ~DecimalComma() {
    setlocale(LC_ALL, "C");
    std::locale::global(before_);
  }

 private:
  struct Comma : std::numpunct<char> {
    char do_decimal_point() const override { return ','; }
  };

  std::locale before_;
};
