#include "platform/editor/file_blocks.h"

#include "platform/drawing/cloning.h"
#include "platform/drawing/database.h"
#include "platform/file_bytes.h"

#include <QCryptographicHash>
#include <QHash>

namespace {

// A block remembers the content of its file. Earlier releases have noted the file's name there.
const char kContentApplication[] = "KIV_BLOCK_FILE";

// Worked out once for all insertions, unless the file is written meanwhile. What was written just now may be
// written again within the same moment.
QString contentOfFile(const QString& path) {
    struct Known {
        QString stamp, content;
    };
    static QHash<QString, Known> files;
    Known& known = files[path];
    if (const QString stamp = stampOfFile(path); stamp != known.stamp) {
        const bool isSettled = QFileInfo(path).lastModified().secsTo(QDateTime::currentDateTime()) > 1;
        const QByteArray bytes = bytesOfFile(path).value_or(QByteArray());
        known = {isSettled ? stamp : QString(),
                 QCryptographicHash::hash(bytes, QCryptographicHash::Sha1).toHex()};
    }
    return known.content;
}

bool shows(AcDbObjectId block, const QString& content) {
    const ResbufList list = AcDbObjectPointer<AcDbBlockTableRecord>(block)->xData(kContentApplication);
    XDataReader reader(list);
    reader.skip();
    return reader.text() == content && reader.ok();
}

} // namespace

AcDbObjectId blockOfFile(const QString& path, const QString& name, const FileReader& read) {
    AcDbDatabase& drawing = AcDbDatabase::working();
    const QString content = contentOfFile(path);
    AcDbObjectId block;
    for (int number = 1, free = 0; free < 2; ++number) { // one may have been purged since
        block = drawing.findBlock(numberedName(name, number));
        free += block.isNull();
        if (!block.isNull() && shows(block, content))
            return block;
    }
    const std::unique_ptr<AcDbDatabase> source = read(path);
    if (!source)
        return {};
    block = drawing.insert(name, *source);
    drawing.registerApplication(kContentApplication);
    if (const AcDbObjectPointer<AcDbBlockTableRecord> record(block, AcDb::kForWrite); record)
        record->setXData({{XCode::Application, kContentApplication}, {XCode::Text, content}});
    return block;
}
