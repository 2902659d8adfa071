#pragma once

#include <cstring>

// Names a class and its base at run time. Kinds are compared by name, not by address: two modules may
// each define a class of the same name, and it counts as one.
struct RuntimeClass {
    const char* name;
    const RuntimeClass* base;

    bool isDerivedFrom(const RuntimeClass& other) const {
        for (const RuntimeClass* c = this; c; c = c->base) {
            if (std::strcmp(c->name, other.name) == 0)
                return true;
        }
        return false;
    }
};

// In the public part of a class: KIV_CLASS(AcDbPolyline, AcDbCurve).
#define KIV_CLASS_ROOT(Class)                                                                                \
    static const RuntimeClass& GetThisClass() {                                                              \
        static const RuntimeClass me{#Class, nullptr};                                                       \
        return me;                                                                                           \
    }                                                                                                        \
    virtual const RuntimeClass& GetRuntimeClass() const { return GetThisClass(); }

#define KIV_CLASS(Class, Base)                                                                               \
    static const RuntimeClass& GetThisClass() {                                                              \
        static const RuntimeClass me{#Class, &Base::GetThisClass()};                                         \
        return me;                                                                                           \
    }                                                                                                        \
    const RuntimeClass& GetRuntimeClass() const override { return GetThisClass(); }
