#pragma once

// What writer and reader of drawing files must agree on.

#include "platform/drawing/tables.h"
#include "platform/dxf/dxf_fields.h"

#include <span>

// Before everything else a comment holds a checksum of all that follows it, so that a change is found
// wherever it is. Other programs drop the comment when they write the file anew, and then none is expected.
constexpr std::string_view kChecksumComment = "999\nkiv ";
constexpr std::string_view kEndMark = "999\nkiv\n0\nEOF\n";

class DxfChecksum {
public:
    static constexpr size_t digits = 16;

    void add(std::string_view text); // however it is cut into pieces
    std::string text() const;

private:
    quint64 sum = 0, length = 0;
    quint64 word = 0; // of the bytes that don't fill eight yet
};

enum class DxfOrigin { Ours, ChangedElsewhere, OtherProgram };
DxfOrigin originOf(std::string_view file);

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
