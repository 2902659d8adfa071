#include "kivadd/material/material_library.h"

#include "kivadd/material/material_types.h"
#include "kivadd/shell/hooks.h"
#include "kivadd/shell/list_merge.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/record_file.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "platform/dialogs/messages.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"
#include "platform/file_bytes.h"

#include <QSet>
#include <QtEndian>

#include <algorithm>
#include <optional>

struct MaterialFiles::Contents {
    std::optional<std::vector<tagBdMaterial>> library;
    std::optional<PaintAndGlue> paintAndGlue;
    QSet<QString> complaints;
};

namespace {

std::weak_ptr<MaterialFiles::Contents> sharedContents;

const QString kLibraryFile = "material.pri";
const QString kLibraryHeader = "Material Libary DataVersion=2";
const RecordFile kCurrentNameFile{.name = "CurMatFile.txt"};
const QString kCurrentFile = "CurMat.lib";
const QString kCurrentHeader = "Current Material DataVersion=1";
const QString kGlueFile = "GlueUnit.dat";
const QString kGlueHeader = "Paint & Glue Unit DataVersion=1";
constexpr QChar kSeparator = u'^';
constexpr int kMaterialFields = 8;
constexpr int kGlueFields = 5;

// Materials had other kinds once.
QString typeOfOldKind(const QString& kind) {
    static constexpr const char* kinds[][2] = {
        {"基材", "其它人造板"}, {"木方", "木方"},     {"線條", "封邊帶"},   {"木皮", "面材"},
        {"PVC膜", "面材"},      {"防火板", "面材"},   {"防火板膠", "膠水"}, {"封邊膠", "膠水"},
        {"板間膠", "膠水"},     {"PVC膠", "膠水"},    {"木皮膠", "膠水"},   {"木皮漆", "油漆"},
        {"人造板漆", "油漆"},   {"裝飾紙漆", "油漆"},
    };
    for (auto [old, type] : kinds) {
        if (sameText(kind, old))
            return type;
    }
    return tagBdMaterial().m_type;
}

// A separator or line break within a field would make the line unreadable.
QString joinFields(const QStringList& fields) {
    QString line;
    for (QString field : fields) {
        for (QChar forbidden : {kSeparator, QChar(u'\n'), QChar(u'\r')})
            field.replace(forbidden, u' ');
        line += field + kSeparator;
    }
    return line;
}

QString headerOf(const QStringList& lines) {
    constexpr QChar byteOrderMark(0xFEFF);
    return lines.isEmpty() ? QString() : QString(lines.first()).remove(byteOrderMark).trimmed();
}

void refuseFile(const QString& file) {
    if (QStringList lines; !kiv_ReadStringFile(file, lines))
        return cannotReadFile(file);
    acedAlert("文件格式或版本不對!\n" + file);
}

// The library of the first releases: records of fixed size without header or count. Nothing when a text isn't
// closed within its field, as it happens in a file that is something else.
std::optional<MaterialLines> readOldRecords(const QByteArray& bytes) {
    constexpr int recordSize = 540;
    struct Field {
        int offset, characters;
    };
    constexpr Field name{0, 100}, kind{200, 20}, thickness{240, 50}, factor{340, 50}, price{440, 50};

    std::vector<tagBdMaterial> materials;
    bool closed = true;
    for (qsizetype start = 0; start + recordSize <= bytes.size(); start += recordSize) {
        auto text = [&](Field field) {
            QString s;
            for (int i = 0; i < field.characters; ++i) {
                const qsizetype at = start + field.offset + 2 * i;
                const QChar c = QChar::fromUcs2(char16_t(qFromLittleEndian<quint16>(bytes.constData() + at)));
                if (c.isNull())
                    return s;
                s += c;
            }
            closed = false;
            return s;
        };
        tagBdMaterial m;
        m.group = "原材料庫一";
        m.name = text(name);
        m.m_type = typeOfOldKind(text(kind));
        m.thickness = text(thickness);
        m.factor = leadingNumber(text(factor));
        m.price = leadingNumber(text(price));
        materials.push_back(m);
    }
    if (!closed || materials.empty())
        return {};
    return MaterialLines{std::move(materials)};
}

// The materials as they stand on the disk; nothing when the file is something else.
std::optional<MaterialLines> storedMaterials(const QString& path, const QString& header) {
    const QByteArray bytes = bytesOfFile(path).value_or(QByteArray());
    if (header == kLibraryHeader && bytes.contains('\0')) // the old records are UTF-16
        return readOldRecords(bytes);
    QStringList lines;
    if (!kiv_ReadStringFile(path, lines))
        return {};
    if (lines.size() < 2 && headerOf(lines).isEmpty())
        return MaterialLines{.complete = false};
    if (headerOf(lines) != header)
        return {};
    return readMaterialLines(lines.mid(1));
}

// The fields of a row of the paint-and-glue table; none when the line is no such row.
QStringList glueFields(const QString& line) {
    QStringList fields;
    kiv_StringDivide(line, kSeparator, fields);
    return fields.size() == kGlueFields ? fields : QStringList();
}

bool isWholeGlueTable(const QStringList& lines) {
    return headerOf(lines) == kGlueHeader && lines.size() >= 3 &&
           std::ranges::all_of(lines.mid(3), [](const QString& line) {
               return line.trimmed().isEmpty() || !glueFields(line).isEmpty();
           });
}

enum class Understood { Whole, InPart, Not };

// What nobody could read stays: a foreign file in its place, one with foreign lines beside the new one.
bool replaceFile(const QString& name, Understood old, const QStringList& lines) {
    if (old == Understood::Not) {
        refuseFile(name);
        return false;
    }
    if (old == Understood::InPart && !keepUnreadFile(name))
        return false;
    if (const auto held = sharedContents.lock())
        *held = {};
    return kiv_WriteStringFile(name, lines, true);
}

// The user chooses a path in a window, which gives this ending. What a received file names may be anything.
bool isChosenPath(const QString& name) {
    QStringList lines;
    return isFullPath(name) && (name.endsWith(".lib", Qt::CaseInsensitive) ||
                                (kiv_ReadStringFile(name, lines) && headerOf(lines) == kCurrentHeader));
}

// Where the current materials are written, whether or not the file exists yet.
QString currentFileToWrite() {
    const QString name = headerOf(kCurrentNameFile.read());
    return !name.isEmpty() && (staysInFolder(name) || isChosenPath(name)) ? name : kCurrentFile;
}

std::vector<tagBdMaterial> loadMaterials(const QString& name, const QString& header) {
    QString path;
    if (!findInstalledFile(name, path)) {
        kiv_CannotFindFile(name);
        return {};
    }
    std::optional<MaterialLines> stored = storedMaterials(path, header);
    if (!stored) {
        refuseFile(name);
        return {};
    }
    if (!stored->complete)
        cannotReadWhole(name);
    return std::move(stored->materials);
}

using ContentOf = QByteArray (*)(const tagBdMaterial& m); // that which two windows may change

bool writeMaterials(const QString& name, const QString& header, const std::vector<tagBdMaterial>& list,
                    const std::vector<tagBdMaterial>* atStart, ContentOf contentOf) {
    const WritingTurn turn;
    auto old = Understood::Whole;
    std::vector<tagBdMaterial> written = list;
    if (QString path; findInstalledFile(name, path)) {
        const std::optional<MaterialLines> stored = storedMaterials(path, header);
        old = !stored ? Understood::Not : stored->complete ? Understood::Whole : Understood::InPart;
        if (atStart && old == Understood::Whole)
            written = mergedList(*atStart, list, stored->materials, [&](const tagBdMaterial& m) {
                return ListEntry{QStringList{m.name, m.code, m.m_type, m.thickness}.join(' '), contentOf(m)};
            });
    }
    return replaceFile(name, old, QStringList(header) + materialLines(written));
}

MaterialFiles::PaintAndGlue loadPaintAndGlue() {
    QStringList lines;
    if (kiv_ReadStringFile(kGlueFile, lines, false, true) && !isWholeGlueTable(lines))
        cannotReadWhole(kGlueFile);
    if (lines.size() < 3)
        return {kPerSquareMetre, kPerSquareMetre};
    MaterialFiles::PaintAndGlue table{lines[1].trimmed(), lines[2].trimmed()};
    for (const QString& line : lines.mid(3)) {
        if (const QStringList fields = glueFields(line); !fields.isEmpty())
            table.rows.push_back({fields[0], fields[1], fields[2], fields[3], fields[4]});
    }
    return table;
}

} // namespace

MaterialFiles::MaterialFiles() : contents(sharedContents.lock()) {
    if (!contents)
        sharedContents = contents = std::make_shared<Contents>();
}

const std::vector<tagBdMaterial>& MaterialFiles::library() const {
    if (!contents->library)
        contents->library = loadMaterials(kLibraryFile, kLibraryHeader);
    return *contents->library;
}

const tagBdMaterial* MaterialFiles::inLibrary(const tagBdMaterial& m) const {
    const auto found = std::ranges::find(library(), m);
    return found == library().end() ? nullptr : &*found;
}

const MaterialFiles::PaintAndGlue& MaterialFiles::paintAndGlue() const {
    if (!contents->paintAndGlue)
        contents->paintAndGlue = loadPaintAndGlue();
    return *contents->paintAndGlue;
}

void MaterialFiles::complainOnce(const QString& text) const {
    if (contents->complaints.contains(text))
        return;
    contents->complaints.insert(text);
    messageBox(text);
}

void kiv_ReadMatLibData(std::vector<tagBdMaterial>& list) { list = MaterialFiles().library(); }

bool kiv_WriteMatLibData(const std::vector<tagBdMaterial>& list, const std::vector<tagBdMaterial>* atStart) {
    return writeMaterials(kLibraryFile, kLibraryHeader, list, atStart,
                          [](const tagBdMaterial& m) { return materialLines({m}).first().toUtf8(); });
}

QString kiv_GetCurrentMatFileName() {
    const QString name = headerOf(kCurrentNameFile.read());
    QString path;
    return findInstalledFile(name, path) ? name : kCurrentFile;
}

bool kiv_WriteCurrentMatFileName(const QString& name) { return kCurrentNameFile.write({name}); }

void kiv_ReadCurrentMatData(std::vector<tagBdMaterial>& list) {
    const MaterialFiles files;
    list.clear();
    for (const tagBdMaterial& m : loadMaterials(kiv_GetCurrentMatFileName(), kCurrentHeader)) {
        if (const tagBdMaterial* found = files.inLibrary(m))
            list.push_back(*found);
    }
}

// Only which ones they are counts: their prices come from the library.
bool kiv_WriteCurrentMatData(const std::vector<tagBdMaterial>& list,
                             const std::vector<tagBdMaterial>* atStart) {
    return writeMaterials(currentFileToWrite(), kCurrentHeader, list, atStart,
                          [](const tagBdMaterial&) { return QByteArray(); });
}

void kiv_GetPaintGlueUnit(QString& paint, QString& glue) {
    const MaterialFiles files;
    paint = files.paintAndGlue().paintUnit == kPerGram ? kPerGram : kPerSquareMetre;
    glue = files.paintAndGlue().glueUnit == kPerGram ? kPerGram : kPerSquareMetre;
}

void kiv_ReadPaintGlueUnitDataFile(QString& paint, QString& glue, std::vector<tagPaintGlueUnitData>& rows) {
    const MaterialFiles::PaintAndGlue table = MaterialFiles().paintAndGlue();
    paint = table.paintUnit;
    glue = table.glueUnit;
    rows = table.rows;
}

bool kiv_WritePaintGlueUnitDataFile(const QString& paint, const QString& glue,
                                    const std::vector<tagPaintGlueUnitData>& rows) {
    QStringList lines{kGlueHeader, paint, glue};
    for (const tagPaintGlueUnitData& row : rows)
        lines += joinFields({row.name, row.code, row.type, row.thickness, row.gramsPerSquareMetre});

    auto old = Understood::Whole;
    if (QString path; findInstalledFile(kGlueFile, path)) {
        QStringList oldLines;
        if (!kiv_ReadStringFile(kGlueFile, oldLines))
            old = Understood::Not;
        else if (!isWholeGlueTable(oldLines))
            old = Understood::InPart;
    }
    return replaceFile(kGlueFile, old, lines);
}

bool kiv_BdMat_Str2Struct(QString& line, tagBdMaterial& m, bool toRecord) {
    if (!toRecord) {
        line = joinFields({m.group, m.name, m.code, m.m_type, m.thickness, kiv_FtoS(m.factor, 2),
                           kiv_FtoS(m.price, 2), m.remark});
        return true;
    }
    QStringList fields;
    kiv_StringDivide(line, kSeparator, fields);
    if (fields.size() != kMaterialFields)
        return false;
    m = {fields[0],
         fields[1],
         fields[2],
         fields[3],
         fields[4],
         leadingNumber(fields[5]),
         leadingNumber(fields[6]),
         fields[7]};
    if (sameText(m.m_type, "人造板"))
        m.m_type = "其它人造板";
    return true;
}

bool isMaterialLine(const QString& line) { return readMaterialLines({line}).complete; }

MaterialLines readMaterialLines(const QStringList& lines) {
    MaterialLines result;
    for (QString line : lines) {
        tagBdMaterial m;
        if (kiv_BdMat_Str2Struct(line, m, true))
            result.materials.push_back(m);
        else if (!line.trimmed().isEmpty())
            result.complete = false;
    }
    return result;
}

QStringList materialLines(const std::vector<tagBdMaterial>& list) {
    QStringList lines;
    for (tagBdMaterial m : list) {
        QString line;
        kiv_BdMat_Str2Struct(line, m, false);
        lines += line;
    }
    return lines;
}

void kiv_BdMat_StrVerProcess(QString& line) {
    QStringList fields;
    kiv_StringDivide(line, kSeparator, fields);
    if (fields.size() == kMaterialFields)
        return;
    QStringList words = line.simplified().split(u' ');
    words.resize(5);
    const QString name = words[0], thickness = words[1], kind = words[2], factor = words[3], price = words[4];
    if (sameText(name, kNoEdgeBand))
        line = joinFields({"", name, "", "", "", "0", "0", ""});
    else
        line = joinFields({"", name, "", typeOfOldKind(kind), thickness, factor, price, ""});
}

QString kiv_BdMat_Label(const tagBdMaterial& m, bool withThickness) {
    const QString label = m.name + u' ' + m.code;
    return withThickness ? label + u' ' + m.thickness : label;
}

void updatePrice(tagBdMaterial& m) {
    kiv_UpdateMaterialByMatlib(m.name, m.code, m.m_type, m.thickness, m.factor, m.price);
}

bool kiv_IsNoSealEdge(const tagBdMaterial& m) { return sameText(m.name, kNoEdgeBand); }

QString kiv_BdMat_PriceUnit(const QString& type) {
    const MaterialType::Unit unit = materialType(type).unit;
    switch (unit) {
    case MaterialType::kPerSquareMetre:
        return kPerSquareMetre;
    case MaterialType::kPerCubicMetre:
        return "元/立方米";
    case MaterialType::kPerMetre:
        return "元/米";
    case MaterialType::kPaintUnit:
    case MaterialType::kGlueUnit: {
        QString paint, glue;
        kiv_GetPaintGlueUnit(paint, glue);
        return unit == MaterialType::kPaintUnit ? paint : glue;
    }
    case MaterialType::kNoUnit:
        break;
    }
    return {};
}
