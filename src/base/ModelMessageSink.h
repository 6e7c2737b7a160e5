// How model code tells the user that something is wrong, without knowing who shows it.
//
//   ModelMessageSink::post(ModelMessageSink::files, ModelMessageSink::error, 5, fileName);
//
// The host installs one handler for the whole process; without one, messages are dropped. A text is data: it reaches
// the handler unchanged and is never a format.
#pragma once

#include <string>

// Implemented by the host, which also owns it. Tasks of the grid generator post too, so it is called from any thread.
class ModelMessageHandler {
 public:
  virtual void post(unsigned category, unsigned severity, unsigned number, const char* text) = 0;  // text may be null
  virtual void postWide(unsigned category, unsigned severity, unsigned number, std::wstring text) = 0;

 protected:
  ~ModelMessageHandler() = default;
};

class ModelMessageSink {
 public:
  // The area that reports.
  enum Category : unsigned { configuration = 0, general = 1000, files = 4000, csvImport = 18000, smartParts = 19000 };
  enum Severity : unsigned { error = 1, warning = 2, information = 3 };

  // The number of a message whose text is complete. Any other number names an entry in the host's table of the
  // category, and the text is its parameter: the name of an object or file, or null.
  static constexpr unsigned wholeText = 999;

  static void setHandler(ModelMessageHandler* handler);  // null removes it
  static ModelMessageHandler* getHandler();

  static void post(unsigned category, unsigned severity, unsigned number, const char* text = nullptr);
  static void post(unsigned category, unsigned severity, unsigned number, std::wstring text);
};
