// Graphics drivers keep memory until the program ends; the address sanitizer is to report only ours.
#ifdef __SANITIZE_ADDRESS__

// With their libraries still loaded the stacks have names to go by.
extern "C" int dlclose(void*) { return 0; }

extern "C" const char* __lsan_default_suppressions() {
    return "leak:libEGL_mesa\nleak:libGLX_mesa\nleak:libEGL.so\nleak:libGLX\nleak:libX11\nleak:_dri.so\nleak:libdbus-"
           "1\n";
}

#endif
