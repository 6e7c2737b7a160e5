// While one lives, the C library reads and writes numbers with a decimal point on this thread, whatever locale the
// process has set.
#pragma once

#include <locale.h>

class ClassicLocale {
 public:
  ClassicLocale() : before_(uselocale(classic())) {}
  ClassicLocale(const ClassicLocale&) = delete;
  ClassicLocale& operator=(const ClassicLocale&) = delete;
  ~ClassicLocale() { uselocale(before_); }

 private:
  static locale_t classic() {
    static const locale_t locale = newlocale(LC_ALL_MASK, "C", nullptr);
    return locale;
  }

  locale_t before_;
};
