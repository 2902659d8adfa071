#pragma once

// The groups of a drawing file: a code on one line and its value on the next.

#include "platform/geometry/points.h"

#include <QString>
#include <string>
#include <string_view>
#include <vector>

class AcDbDatabase;

struct DxfGroup {
    int code = 0;
    std::string_view text;
};

// Takes the groups out of a file's text one by one. It fails at the first place that isn't a group.
class DxfScanner {
public:
    explicit DxfScanner(std::string_view text) : rest(text) {}

    const DxfGroup& next();
    const DxfGroup& current() const { return group; }
    bool is(int code, std::string_view text) const {
        return !failed && group.code == code && group.text == text;
    }
    bool ok() const { return !failed; }
    // To the next object of that type, without a look at the groups between.
    void skipTo(std::string_view type);

private:
    std::string_view line();

    std::string_view rest;
    DxfGroup group;
    bool failed = false;
};

void appendGroup(std::string& out, int code, std::string_view text);
void appendNumber(std::string& out, double value); // the shortest text that reads back as the same number
std::string dxfHandle(quint64 handle);             // hexadecimal digits
std::string encodeDxfText(const QString& text);    // line breaks and the like, which would end the line

// How a file holds its texts. Since 2007 they are UTF-8; older files name a code page, and write what it
// lacks as \U+ and four digits.
class DxfEncoding {
public:
    DxfEncoding() = default; // of a file without a header
    DxfEncoding(const QString& version, const QString& namedCodePage);

    QString characters(std::string_view bytes) const; // all escapes stay as they are
    QString text(std::string_view bytes) const;

private:
    bool isOld = true;
    QByteArray codePage;   // empty: the file names none that is known
    bool hasPairs = false; // of bytes, for one character
};

// One object's groups, written or read by the same calls, so that both directions agree. A group that isn't
// there leaves the value as it was.
class DxfFields {
public:
    DxfFields(AcDbDatabase& drawing, std::string& out, quint64& nextHandle)
        : drawing(drawing), out(&out), nextHandle(&nextHandle) {}
    DxfFields(AcDbDatabase& drawing, const std::vector<DxfGroup>& groups, const DxfEncoding& encoding)
        : drawing(drawing), in(&groups), encoding(&encoding) {}

    AcDbDatabase& drawing;  // where names of blocks and styles belong
    QString dimensionBlock; // writing a dimension: the block that shows it to other programs
    bool isOnPaper = false, isUnseen = false; // writing
    bool isReading() const { return in; }
    bool ok() const { return !failed; }
    void fail() { failed = true; }

    void subclass(const char* name);
    void beginEntity();
    void group(int code, std::string_view text) { appendGroup(*out, code, text); } // writing only
    void text(int code, QString& value);
    void text(int code, QString& value, const QString& usual); // not written when it is the usual one
    void integer(int code, int& value);
    void integer(int code, int& value, int usual);
    void real(int code, double& value);
    void real(int code, double& value, double usual);
    void angle(int code, double& radians); // in degrees in the file
    void point(int code, AcGePoint3d& value);
    void vector(int code, AcGeVector3d& value);
    // Flat entities: points in the coordinates of their plane, and its normal, the last group of all.
    void planePoint(int code, AcGePoint3d& value, const AcGeVector3d& normal);
    void normal(AcGeVector3d& value);

    // Reading: the groups in the order of the file. Writing: another object that belongs to this one.
    const std::vector<DxfGroup>& groups() const { return *in; }
    // Those of the objects that belong to this one (vertices, attributes), each with its type first.
    std::vector<std::vector<DxfGroup>> parts() const;
    DxfFields part(const std::vector<DxfGroup>& groups) const { return {drawing, groups, *encoding}; }
    double toReal(const DxfGroup& group);
    int toInteger(const DxfGroup& group);
    QString toText(const DxfGroup& group) const { return encoding->text(group.text); }
    QString toCharacters(std::string_view bytes) const { return encoding->characters(bytes); }
    void beginPart(const char* type);
    void beginPart(const char* type, const QString& layer);

private:
    const DxfGroup* find(int code) const; // of the object itself, not of a part

    std::string* out = nullptr;
    quint64* nextHandle = nullptr;
    const std::vector<DxfGroup>* in = nullptr;
    const DxfEncoding* encoding = nullptr;
    bool failed = false;
};
