#if __has_feature(address_sanitizer)

// Graphics drivers keep some memory until the program ends. To tell it from our own leaks its module must be known
// then, so nothing is unloaded.
extern "C" int dlclose(void*) { return 0; }

extern "C" const char* __lsan_default_suppressions() {
  return "leak:libEGL\n"
         "leak:libGL\n"
         "leak:_dri.so\n"
         "leak:libLLVM\n";
}

#endif
