#include "engine/core/Trace.h"

#include <backtrace.h>
#include <cxxabi.h>
#include <dlfcn.h>
#include <unistd.h>
#include <unwind.h>

#include <csignal>
#include <cstring>
#include <mutex>

#include "engine/core/Errors.h"
#include "engine/core/Log.h"

namespace {
struct Call {
  std::string Function, File;
  int Line = 0;

  std::string Text() const { return Function + " (" + File + ":" + std::to_string(Line) + ")"; }
  bool IsOfGame() const { return !File.starts_with("src/engine/") && !File.starts_with("src/framework/"); }
};

void IgnoreFailure(void*, const char*, int) {}

/// "Shop::Open" of a mangled name, without parameters.
std::string PlainName(const char* function) {
  if (!function) return "?";
  std::unique_ptr<char, decltype(&std::free)> whole(abi::__cxa_demangle(function, nullptr, nullptr, nullptr),
                                                    std::free);
  std::string name = whole ? whole.get() : function;
  constexpr std::string_view unnamed = "(anonymous namespace)::";
  for (size_t at; (at = name.find(unnamed)) != std::string::npos;) name.erase(at, unnamed.size());
  return name.starts_with("operator()") ? "a lambda" : name.substr(0, name.find('('));
}

/// The compiler finds a layer's files through its include root, "…/include/ui/ui/Shop.cpp". Empty for files that aren't
/// ours.
std::string PathInSources(std::string_view file) {
  constexpr std::string_view roots = "include/";
  const size_t root = file.rfind(roots);
  if (file.contains("/usr/")) return "";
  if (root != std::string_view::npos) return "src" + std::string(file.substr(file.find('/', root + roots.size())));
  const size_t tests = file.rfind("/tests/");
  return tests == std::string_view::npos ? "" : std::string(file.substr(tests + 1));
}

std::vector<Call> LookUp(std::span<const uintptr_t> addresses) {
  static backtrace_state* const program = backtrace_create_state(nullptr, true, IgnoreFailure, nullptr);
  std::vector<Call> calls;
  for (uintptr_t address : addresses) {
    auto take = [](void* found, uintptr_t, const char* file, int line, const char* function) {
      std::string path = file ? PathInSources(file) : "";
      if (!path.empty() && !path.starts_with("src/engine/core/")) {
        static_cast<std::vector<Call>*>(found)->push_back({function ? PlainName(function) : "", path, line});
      }
      return 0;
    };
    backtrace_pcinfo(program, address, take, IgnoreFailure, &calls);
    if (calls.empty() || !calls.back().Function.empty()) continue;
    // Line tables alone name only functions into which others were inlined.
    auto name = [](void* call, uintptr_t, const char* symbol, uintptr_t, uintptr_t) {
      static_cast<Call*>(call)->Function = PlainName(symbol);
    };
    backtrace_syminfo(program, address, name, IgnoreFailure, &calls.back());
  }
  return calls;
}

/// The exceptions that exist, each with the place where it was thrown.
struct Thrown {
  Trace Where;
  void (*Destroy)(void*);
};
std::mutex thrownLock;
std::unordered_map<const void*, Thrown>& AllThrown() {
  static auto& all = *new std::unordered_map<const void*, Thrown>();  // an exception may outlive all statics
  return all;
}

void ForgetThrown(void* exception) {
  auto entry = (std::lock_guard(thrownLock), AllThrown().extract(exception));
  if (entry.mapped().Destroy) entry.mapped().Destroy(exception);
}

void LogSignal(int number) {
  alarm(10);  // none of this is safe in a signal: should it hang, the program ends all the same
  const std::string what = number == SIGFPE ? "integer division by zero" : strsignal(number);
  Log(LogLevel::Error, "fatal: " + what + "\n" + Trace::Here().Lines());
  std::raise(number);
}
}  // namespace

/// Every `throw` of the program and of the standard library passes through here. That is the only moment at which its
/// place can be known: when it is caught, the stack has gone.
extern "C" void __cxa_throw(void* exception, std::type_info* type, void (*destroy)(void*)) {  // NOLINT
  static const auto throwIt = reinterpret_cast<decltype(&__cxa_throw)>(dlsym(RTLD_NEXT, "__cxa_throw"));
  if (!IsQuietEnd(*type)) {
    std::lock_guard lock(thrownLock);
    AllThrown().insert_or_assign(exception, Thrown{Trace::Here(), std::exchange(destroy, ForgetThrown)});
  }
  throwIt(exception, type, destroy);
  std::unreachable();
}

Trace Trace::Here() {
  Trace trace;
  auto take = [](_Unwind_Context* frame, void* taken) {
    auto& trace = *static_cast<Trace*>(taken);
    int isExact = 0;  // as in the frame that a signal has stopped; all others know the address after their call
    const uintptr_t address = _Unwind_GetIPInfo(frame, &isExact);
    trace._addresses[trace._count++] = isExact ? address : address - 1;
    return trace._count < trace._addresses.size() ? _URC_NO_REASON : _URC_END_OF_STACK;
  };
  _Unwind_Backtrace(take, &trace);
  return trace;
}

std::optional<Trace> Trace::Of(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (const std::exception& exception) {
    std::lock_guard lock(thrownLock);
    auto found = AllThrown().find(dynamic_cast<const void*>(&exception));
    if (found != AllThrown().end()) return found->second.Where;
  } catch (...) {
  }
  return {};
}

std::string Trace::Place() const {
  const auto calls = LookUp({_addresses.data(), _count});
  if (calls.empty()) return "";
  const auto ofGame = std::ranges::find_if(calls, &Call::IsOfGame);
  if (ofGame == calls.begin() || ofGame == calls.end()) return calls.front().Text();
  return calls.front().Text() + ", from " + ofGame->Text();
}

std::string Trace::Lines() const {
  std::string lines;
  for (const Call& call : LookUp({_addresses.data(), _count})) lines += "  " + call.Text() + "\n";
  return lines;
}

void Trace::LogFatalSignals() {
#if !__has_feature(address_sanitizer)  // which tells more by itself
  static char spare[256 << 10];        // for a stack that has overflowed
  const stack_t stack{.ss_sp = spare, .ss_size = sizeof spare};
  sigaltstack(&stack, nullptr);
  struct sigaction action{};
  action.sa_handler = LogSignal;
  action.sa_flags = SA_ONSTACK | SA_RESETHAND;
  for (int number : {SIGSEGV, SIGBUS, SIGFPE, SIGILL, SIGTRAP, SIGABRT}) sigaction(number, &action, nullptr);
#else
  (void)LogSignal;
#endif
}
