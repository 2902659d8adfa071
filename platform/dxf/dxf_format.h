#pragma once

// What writer and reader of drawing files must agree on.

#include "platform/drawing/tables.h"
#include "platform/dxf/dxf_fields.h"

#include <span>

// Before everything else a comment holds a checksum of all that follows it, so that a change is found
// wherever it is. Other programs drop the comment when they write the file anew.
constexpr std::string_view kChecksumComment = "999\nkiv ";

class DxfChecksum {
public:
    static constexpr size_t digits = 16;

    void add(std::string_view text); // however it is cut into pieces
    std::string text() const;

private:
    quint64 sum = 0, length = 0;
    quint64 word = 0; // of the bytes that don't fill eight yet
};

bool isAsWeWroteIt(std::string_view file);

// Programs for plans drop our data and dictionaries too, but keep these settings, which are free for all: a
// mark that the file was ours, and how many parts and how much library furniture it had.
constexpr const char *kMarkSetting = "$USERI1", *kPartsSetting = "$USERR1", *kFurnitureSetting = "$USERR2";
constexpr int kOurMark = 0x4b49;

// The blocks by which other programs show dimensions; those of our own are made anew with each save.
const QString kDimensionBlock = QStringLiteral("*D");

// Groups inside of blocks, which other programs don't know, lie in a dictionary of their own.
constexpr const char* kBlockGroupDictionary = "KIV_BLOCK_GROUPS";

// The tables of names, in the order of the file.
struct DxfRecordKind {
    const RuntimeClass& (*runtimeClass)();
    const char* table;
    std::unique_ptr<AcDbSymbolTableRecord> (*make)();
    void (*exchange)(DxfFields& fields, AcDbSymbolTableRecord& record);
};
std::span<const DxfRecordKind> dxfRecordKinds();
