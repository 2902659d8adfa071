/*
 * Finds the pages of a help book on disk and reads them as bytes or as decoded text. Construction
 * collects the book's folders and the map from topics to pages; the lookups then work on these two
 * lists, and nearly all of them go through one search for the file. Earlier folders and earlier
 * map lines take precedence.
 */
#include "kivadd/shell/help_pages.h"

#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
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
        // "KivOnLine.chm" stands for the folder "KivOnLine". The canonical path of a folder that
        // doesn't exist is empty, so only existing ones are kept.
        const QString found =
            QFileInfo(nativePath(folder + '/' + file.section('.', 0, 0))).canonicalFilePath();
        if (!found.isEmpty())
            folders << found;
    }
    QStringList lines, parts;
    kiv_ReadStringFile("HtmFile.dat", lines, false, true);
    for (const QString& line : lines) {
        kiv_StringDivide(line, ',', parts);
        // Lines that don't divide into exactly two parts are ignored.
        if (parts.size() == 2)
            topics.push_back({parts[0], parts[1]});
    }
}

bool HelpPages::isTopic(const QString& name) const {
    return std::ranges::any_of(topics, [&](const Topic& topic) { return sameText(topic.name, name); });
}

// A map that the user has changed may still have lines of an earlier release, whose pages are gone.
QString HelpPages::pageOf(const QString& name) const {
    // Gives the page as the map has it, with its "#" part, and not the path on disk.
    for (const Topic& topic : topics)
        if (sameText(topic.name, name) && !find(topic.page).isEmpty())
            return topic.page;
    return {};
}

QString HelpPages::find(const QString& page) const {
    for (const QString& folder : folders) {
        const QFileInfo found(nativePath(folder + '/' + page.section('#', 0, 0)));
        // The canonical path has ".." and links resolved, so a page that leads out of the folder
        // is not found. The slash keeps a neighbour such as "KivOnLine2" from matching
        // "KivOnLine".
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
    // A page that is missing and one that can't be read both give empty bytes.
    return path.isEmpty() ? QByteArray() : bytesOfFile(path).value_or(QByteArray());
}

QString HelpPages::text(const QString& page) const {
    const QString text = decodeText(bytes(page));
    // Decided by where the file really lies, so a page found in another folder keeps its own look.
    const bool isOwn = find(page).startsWith(QFileInfo(installRoot()).canonicalFilePath() + "/KivOnLine/");
    return isOwn ? kStyle + text : text;
}
