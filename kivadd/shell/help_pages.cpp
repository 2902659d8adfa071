#include "kivadd/shell/help_pages.h"

#include "platform/editor/paths.h"
#include "platform/file_bytes.h"
#include "platform/text_encoding.h"

// The program's own pages need none: this is their one style sheet.
static const QString kStyle = R"(<style>
h1 { font-size: x-large; color: #1d5f8a; }
h2 { font-size: large; color: #1d5f8a; }
p { margin-bottom: 8px; line-height: 5px; -qt-line-height-type: line-distance; }
li { margin-bottom: 4px; line-height: 3px; -qt-line-height-type: line-distance; }
table { margin-top: 8px; margin-bottom: 8px; border-collapse: collapse; border: 1px solid #b8c4cc; }
td, th { border: 1px solid #b8c4cc; padding: 4px; }
code { color: #8a3d1d; }
i { font-style: normal; color: #1d5f8a; }
</style>)";

HelpPages::HelpPages(const QString& file) {
    for (const QString& folder : installedFolders() + QStringList{installRoot()}) {
        const QString found =
            QFileInfo(nativePath(folder + '/' + file.section('.', 0, 0))).canonicalFilePath();
        if (!found.isEmpty())
            folders << found;
    }
}

QString HelpPages::find(const QString& page) const {
    for (const QString& folder : folders) {
        const QFileInfo found(nativePath(folder + '/' + page));
        if (found.isFile() && found.canonicalFilePath().startsWith(folder + '/'))
            return found.canonicalFilePath();
    }
    return {};
}

QString HelpPages::contents() const {
    for (const QString page : {"index.htm", "index.html"})
        if (!find(page).isEmpty())
            return page;
    return {};
}

QByteArray HelpPages::bytes(const QString& file) const {
    const QString path = find(file);
    return path.isEmpty() ? QByteArray() : bytesOfFile(path).value_or(QByteArray());
}

QString HelpPages::text(const QString& page) const {
    const QString text = decodeText(bytes(page));
    const bool isOwn = find(page).startsWith(QFileInfo(installRoot()).canonicalFilePath() + "/KivOnLine/");
    return isOwn ? kStyle + text : text;
}
