#include "engine/log.h"

#include <cxxabi.h>
#include <dlfcn.h>
#include <execinfo.h>

#include <cstdio>
#include <cstdlib>
#include <exception>
#include <set>

#include "engine/main_thread.h"
#include "engine/owned.h"

namespace engine {
namespace {

constexpr int deepestStack = 48;

struct Stack {
  void* calls[deepestStack];
  int count = 0;
};
thread_local Stack thrownStack;

std::string readable(const Stack& stack, int skip) {
  std::string text;
  for (int k = skip; k < stack.count; ++k) {
    Dl_info info{};
    if (!dladdr(stack.calls[k], &info) || !info.dli_sname) continue;
    int status = 0;
    const Owned<char, std::free> name(abi::__cxa_demangle(info.dli_sname, nullptr, nullptr, &status));
    text += status == 0 ? name.get() : info.dli_sname;
    text += '\n';
  }
  return text;
}

struct Output {
  std::mutex lock;
  std::atomic<bool> info{true};
  Owned<std::FILE, std::fclose> file;
  std::set<std::string> faults;  // already logged

  bool isNew(const std::string& fault) {
    std::lock_guard hold(lock);
    return faults.insert(fault).second;
  }
  void write(std::string_view kind, std::string_view text) {
    std::lock_guard hold(lock);
    for (std::FILE* out : {stderr, file.get()}) {
      if (!out) continue;
      std::fprintf(out, "%.*s%.*s\n", int(kind.size()), kind.data(), int(text.size()), text.data());
      std::fflush(out);
    }
  }
};

Output& output() {
  static Output output;
  return output;
}

void tell(const Fault& fault) {
  static int telling = 0;
  if (telling > 1) return;  // a receiver of `errors()` causes faults itself
  ++telling;
  errors()(fault);
  --telling;
}

}  // namespace

void Log::info(std::string_view text) {
  if (output().info) output().write("", text);
}
void Log::error(std::string_view text) { output().write("error: ", text); }
void Log::setInfo(bool on) { output().info = on; }
void Log::setFile(const std::string& path) {
  std::lock_guard hold(output().lock);
  output().file.reset(std::fopen(path.c_str(), "a"));
}

Log& log() {
  static Log log;
  return log;
}

Signal<const Fault&>& errors() {
  static Signal<const Fault&> errors;
  return errors;
}

void reportFault(std::string_view place, std::string_view text, std::string stack) {
  const std::string line = std::string(place) + ": " + std::string(text);
  if (output().isNew(line)) log().error(line + (stack.empty() ? "" : "\n" + stack));
  if (isMainThread()) return tell({line, std::move(stack)});
  onMainThread([line, stack] { tell({"another thread: " + line, stack}); });
}

std::string stackText() {
  Stack stack;
  stack.count = backtrace(stack.calls, deepestStack);
  return readable(stack, 1);
}

std::string thrownStackText() { return readable(thrownStack, 2); }

void reportCaught(std::string_view place) {
  std::string text = "unknown exception";
  try {
    throw;
  } catch (const std::exception& fault) {
    text = fault.what();
  } catch (...) {
  }
  reportFault(place, text, thrownStackText());
}

}  // namespace engine

// Every throw passes here, so that a report can name the calls that led to it.
extern "C" [[noreturn]] void __cxa_throw(void* thrown, void* type, void (*destroy)(void*)) {
  using Throw = void (*)(void*, void*, void (*)(void*));
  static const auto next = reinterpret_cast<Throw>(dlsym(RTLD_NEXT, "__cxa_throw"));
  engine::thrownStack.count = backtrace(engine::thrownStack.calls, engine::deepestStack);
  next(thrown, type, destroy);
  std::abort();
}
