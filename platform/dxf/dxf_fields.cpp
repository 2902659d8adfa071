#include "platform/dxf/dxf_fields.h"

#include "platform/geometry/matrix.h"
#include "platform/text_encoding.h"

#include <QRegularExpression>
#include <QStringDecoder>

#include <charconv>
#include <cmath>

static std::string_view trimmed(std::string_view text) {
    while (!text.empty() && (text.front() == ' ' || text.front() == '\t'))
        text.remove_prefix(1);
    while (!text.empty() && (text.back() == ' ' || text.back() == '\t'))
        text.remove_suffix(1);
    return text;
}

template <class Number> static bool parse(std::string_view text, Number& value) {
    text = trimmed(text);
    if (!text.empty() && text.front() == '+')
        text.remove_prefix(1);
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

std::string_view DxfScanner::line() {
    failed = failed || rest.empty();
    std::string_view found = rest.substr(0, rest.find('\n'));
    rest.remove_prefix(std::min(found.size() + 1, rest.size())); // the last line may lack its end
    if (!found.empty() && found.back() == '\r')
        found.remove_suffix(1);
    return found;
}

const DxfGroup& DxfScanner::next() {
    constexpr int comment = 999;
    do {
        failed = failed || !parse(line(), group.code);
        group.text = line();
        if (group.code == 0)
            group.text = trimmed(group.text);
    } while (!failed && group.code == comment);
    if (failed)
        group = {};
    return group;
}

void DxfScanner::skipTo(std::string_view type) {
    if (is(0, type))
        return;
    size_t end = rest.find("\n" + std::string(type));
    failed = failed || end == std::string_view::npos;
    if (!failed) {
        rest.remove_prefix(end + 1);
        group = {0, line()};
    }
}

void appendGroup(std::string& out, int code, std::string_view text) {
    char number[16];
    char* end = std::to_chars(number, number + sizeof number, code).ptr;
    *end++ = '\n';
    out.append(number, end).append(text).push_back('\n');
}

void appendNumber(std::string& out, double value) {
    if (!std::isfinite(value))
        value = 0; // one broken number must not make the whole file unreadable
    char text[40];
    char* end = std::to_chars(text, text + sizeof text, value + 0.0).ptr; // no negative zero
    out.append(text, end);
    if (std::string_view(text, end).find_first_of(".en") == std::string_view::npos)
        out.append(".0");
}

std::string dxfHandle(quint64 handle) {
    char text[16];
    char* end = std::to_chars(text, text + sizeof text, handle, 16).ptr;
    std::transform(text, end, text, [](char c) { return c >= 'a' ? char(c - 'a' + 'A') : c; });
    return {text, end};
}

// Control characters stand as a caret and a letter, the caret itself as a caret and a blank.
std::string encodeDxfText(const QString& text) {
    std::string plain = text.toStdString(), encoded;
    encoded.reserve(plain.size());
    for (char c : plain) {
        if (c == '^')
            encoded += "^ ";
        else if (static_cast<unsigned char>(c) < 0x20)
            encoded += {'^', char(c + '@')};
        else
            encoded += c;
    }
    return encoded;
}

DxfEncoding::DxfEncoding(const QString& version, const QString& namedCodePage)
    : isOld(version < QLatin1String("AC1021")) {
    static const QRegularExpression pattern("^(ANSI_|DOS)(\\d+)$");
    const QString number = pattern.match(namedCodePage.toUpper()).captured(2);
    for (const char* family : {"cp", "windows-"}) {
        const QByteArray name = family + number.toLatin1();
        if (isOld && !number.isEmpty() && QStringDecoder(name).isValid())
            codePage = name;
    }
    hasPairs = QStringList{"932", "936", "949", "950"}.contains(number);
}

QString DxfEncoding::characters(std::string_view bytes) const {
    const QByteArrayView view(bytes.data(), qsizetype(bytes.size()));
    if (std::ranges::none_of(bytes, [](char byte) { return byte & 0x80; }))
        return QString::fromLatin1(view);
    // Some programs write UTF-8 whatever they name. Pairs of bytes may look like it by chance, others hardly.
    if (view.isValidUtf8() && (codePage.isEmpty() || !hasPairs))
        return QString::fromUtf8(view);
    return codePage.isEmpty() ? decodeText(view.toByteArray()) : QStringDecoder(codePage).decode(view);
}

// Only after the code page: the second byte of a pair may be that of a caret.
static void decodeCarets(QString& text) {
    qsizetype length = text.indexOf(u'^');
    if (length < 0)
        return;
    for (qsizetype i = length; i < text.size(); ++i) {
        const char16_t next = text[i] == u'^' && i + 1 < text.size() ? text[i + 1].unicode() : 0;
        const bool isControl = next >= u'@' && next <= u'_';
        text[length++] = isControl ? QChar(next - u'@') : text[i];
        i += isControl || next == u' ';
    }
    text.truncate(length);
}

QString DxfEncoding::text(std::string_view bytes) const {
    QString decoded = characters(bytes);
    decodeCarets(decoded);
    if (!isOld)
        return decoded;
    for (qsizetype at = 0; (at = decoded.indexOf(QLatin1String("\\U+"), at)) >= 0; ++at) {
        bool isNumber = false;
        ushort unit = decoded.mid(at + 3, 4).toUShort(&isNumber, 16);
        if (isNumber)
            decoded.replace(at, 7, QChar(unit));
    }
    return decoded;
}

const DxfGroup* DxfFields::find(int code) const {
    for (const DxfGroup& group : *in) {
        if (group.code == code)
            return &group;
        if (group.code == 0)
            break;
    }
    return nullptr;
}

std::vector<std::vector<DxfGroup>> DxfFields::parts() const {
    std::vector<std::vector<DxfGroup>> parts;
    for (const DxfGroup& group : *in) {
        if (group.code == 0)
            parts.emplace_back();
        if (!parts.empty())
            parts.back().push_back(group);
    }
    return parts;
}

// Coordinates are multiplied with each other, and the result has to be a number, too. Others may have any
// size.
static bool isSound(int code, double value) {
    constexpr double farthest = 1e100;
    const bool isCoordinate = code >= 10 && code < 40;
    return std::isfinite(value) && (!isCoordinate || std::abs(value) <= farthest);
}

double DxfFields::toReal(const DxfGroup& group) {
    double value = 0;
    if (!parse(group.text, value) || !isSound(group.code, value))
        failed = true;
    return failed ? 0 : value;
}

int DxfFields::toInteger(const DxfGroup& group) {
    int value = 0;
    if (!parse(group.text, value))
        failed = true;
    return value;
}

void DxfFields::subclass(const char* name) {
    if (out)
        appendGroup(*out, 100, name);
}

void DxfFields::beginEntity() {
    subclass("AcDbEntity");
    if (isOnPaper)
        appendGroup(*out, 67, "1");
}

void DxfFields::text(int code, QString& value) {
    if (out)
        appendGroup(*out, code, encodeDxfText(value));
    else if (const DxfGroup* group = find(code))
        value = toText(*group);
}

void DxfFields::text(int code, QString& value, const QString& usual) {
    if (in || value != usual)
        text(code, value);
}

void DxfFields::integer(int code, int& value) {
    if (out)
        appendGroup(*out, code, std::to_string(value));
    else if (const DxfGroup* group = find(code))
        value = toInteger(*group);
}

void DxfFields::integer(int code, int& value, int usual) {
    if (in || value != usual)
        integer(code, value);
}

void DxfFields::real(int code, double& value) {
    if (out) {
        std::string text;
        appendNumber(text, isSound(code, value) ? value : 0);
        appendGroup(*out, code, text);
    } else if (const DxfGroup* group = find(code)) {
        value = toReal(*group);
    }
}

void DxfFields::real(int code, double& value, double usual) {
    if (in || value != usual)
        real(code, value);
}

void DxfFields::angle(int code, double& radians) {
    constexpr double degree = std::numbers::pi / 180;
    double degrees = radians / degree;
    real(code, degrees);
    if (in)
        radians = degrees * degree;
}

void DxfFields::point(int code, AcGePoint3d& value) {
    real(code, value.x);
    real(code + 10, value.y);
    real(code + 20, value.z);
}

void DxfFields::vector(int code, AcGeVector3d& value) {
    AcGePoint3d point = AcGePoint3d{} + value;
    this->point(code, point);
    value = point - AcGePoint3d{};
}

void DxfFields::normal(AcGeVector3d& value) {
    constexpr int extrusion = 210;
    bool isUsual = value.x == 0 && value.y == 0 && value.z == 1;
    if (in || !isUsual)
        vector(extrusion, value);
    if (in && value.length() == 0)
        value = AcGeVector3d::kZAxis;
}

void DxfFields::planePoint(int code, AcGePoint3d& value, const AcGeVector3d& normal) {
    AcGeVector3d direction = normal;
    if (in)
        this->normal(direction);
    AcGeMatrix3d plane = AcGeMatrix3d::planeToWorld(direction);
    AcGePoint3d local = plane.inverse() * value;
    point(code, local);
    if (in)
        value = plane * local;
}

void DxfFields::beginPart(const char* type) {
    appendGroup(*out, 0, type);
    appendGroup(*out, 5, dxfHandle((*nextHandle)++));
}

void DxfFields::beginPart(const char* type, const QString& layer) {
    beginPart(type);
    beginEntity();
    appendGroup(*out, 8, encodeDxfText(layer));
}
