#pragma once

#include "platform/drawing/ids.h"
#include "platform/drawing/xdata.h"
#include "platform/runtime_class.h"

#include <map>
#include <memory>

namespace AcDb {
enum OpenMode { kForRead, kForWrite };
}

// Anything that a drawing keeps: entities, blocks, layers, groups. An object is made on the heap, filled,
// and then either given to a drawing, which owns it from then on, or dropped.
class AcDbObject {
public:
    KIV_CLASS_ROOT(AcDbObject)
    virtual ~AcDbObject();

    AcDbObjectId objectId() const { return id; }
    AcDbObjectId ownerId() const { return owner; }
    QString handle() const { return id.handle(); }

    QString className() const { return QString::fromLatin1(GetRuntimeClass().name); }
    bool isKindOf(const RuntimeClass& other) const { return GetRuntimeClass().isDerivedFrom(other); }

    // The list of one application, its name first; empty when there is none.
    const ResbufList& xData(const QString& application) const;
    bool hasXData(const QString& application) const { return !xData(application).empty(); }
    // Replaces the list of the application that its first item names; the others stay. A list of the name
    // alone removes the application. False for a list without a name or with an unregistered application.
    bool setXData(const ResbufList& list);
    const std::map<QString, SharedResbufList>& allXData() const { return extendedData; }

    // An equal object outside of every drawing, extended data included.
    virtual std::unique_ptr<AcDbObject> copy() const = 0;

protected:
    AcDbObject() = default;
    // A copy is in no drawing; an object that is assigned to keeps its place.
    AcDbObject(const AcDbObject& other) : extendedData(other.extendedData) {}
    AcDbObject& operator=(const AcDbObject& other);

    std::map<QString, SharedResbufList> extendedData; // by application, in lower case

private:
    friend struct DrawingData;
    friend class Cloner;
    friend struct DxfAccess;
    AcDbObjectId id;
    AcDbObjectId owner;
};

// For the last class of a chain: KIV_OBJECT(AcDbCircle, AcDbCurve) adds the copy to the class's name.
#define KIV_OBJECT(Class, Base)                                                                              \
    KIV_CLASS(Class, Base)                                                                                   \
    std::unique_ptr<AcDbObject> copy() const override { return std::make_unique<Class>(*this); }

// Opens an object for a few lines of code. Opening for writing notes its state for undo, so ask for it only
// to change something. Null when the id is null or erased, or names an object of another kind.
AcDbObject* openObject(AcDbObjectId id, AcDb::OpenMode mode);

template <class T> class AcDbObjectPointer {
public:
    explicit AcDbObjectPointer(AcDbObjectId id, AcDb::OpenMode mode = AcDb::kForRead) {
        AcDbObject* object = openObject(id, AcDb::kForRead);
        if (object && object->isKindOf(T::GetThisClass()))
            pointer = static_cast<T*>(mode == AcDb::kForWrite ? openObject(id, mode) : object);
    }
    explicit operator bool() const { return pointer; }
    T* operator->() const { return pointer; }
    T& operator*() const { return *pointer; }
    T* get() const { return pointer; }

private:
    T* pointer = nullptr;
};
