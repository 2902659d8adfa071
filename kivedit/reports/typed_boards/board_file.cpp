#include "kivedit/reports/typed_boards/board_file.h"

#include "kivadd/shell/item_exchange.h"
#include "kivadd/shell/messages.h"
#include "kivadd/shell/text_files.h"
#include "kivadd/shell/texts.h"
#include "platform/editor/output.h"
#include "platform/editor/paths.h"

#include <QFile>

namespace {

constexpr char kBoardFileHeader[] = "ReportNoDwg DataFile";

void shorten(tagBdMaterial& m) {
    constexpr int kNameWidth = 59, kTypeWidth = 29, kRemarkWidth = 199;
    for (QString* text : {&m.group, &m.name, &m.code})
        text->truncate(kNameWidth);
    m.m_type.truncate(kTypeWidth);
    m.thickness.truncate(kTypeWidth);
    m.remark.truncate(kRemarkWidth);
}

template <class Material> void transferMaterials(Archive& archive, std::vector<Material>& materials) {
    constexpr int kLeastBytes = 54; // of a layer whose texts are empty
    materials.resize(archive.count(int(materials.size()), kLeastBytes));
    ItemExchange items(archive);
    for (Material& material : materials) {
        material.exchange(items);
        if (archive.isLoading())
            shorten(material);
    }
}

// The count isn't believed: the file's end stops the reading.
bool readBoards(Archive& archive, TypedBoards& boards) {
    int version = 0, count = 0;
    archive(version, count);
    boards.clear();
    while (archive.ok() && std::ssize(boards) < count) {
        VirtualBd board;
        board.Serialize(archive);
        if (archive.ok())
            boards.push_back(std::move(board));
    }
    return archive.ok() && archive.atEnd();
}

} // namespace

void VirtualBd::Serialize(Archive& archive) {
    int version = 1;
    archive(version, name, partNo, length, width, thickness);
    transferMaterials(archive, boardMats);
    transferMaterials(archive, edgeMats);
    archive(quantity);
    const auto isSize = [](double size) { return size >= kSmallest && size <= kLargest; };
    if (!isSize(length) || !isSize(width) || !isSize(thickness) || quantity < 1 || quantity > kMostBoards)
        archive.fail();
}

BoardFileState readBoardFile(const QString& name, TypedBoards& boards) {
    QString path;
    if (!acedFindFile(name, path)) {
        kiv_CannotFindFile(name);
        return BoardFileState::Nothing;
    }
    QFile file(path);
    if (!file.open(QIODevice::ReadOnly)) {
        acedAlert("無法打開文件 " + name);
        return BoardFileState::Refused;
    }
    if (file.size() == 0)
        return BoardFileState::Nothing;
    Archive archive(file.readAll());
    QString header;
    archive(header);
    if (!sameText(header, kBoardFileHeader)) {
        acedAlert("文件格式不對!\n" + name);
        return BoardFileState::Refused;
    }
    if (readBoards(archive, boards))
        return BoardFileState::Read;
    acedAlert(QString("文件已損壞，只讀出 %1 種板件: %2").arg(boards.size()).arg(name));
    return BoardFileState::Damaged;
}

bool writeBoardFile(const QString& path, TypedBoards boards) {
    Archive archive;
    QString header = kBoardFileHeader;
    int version = 1, count = int(boards.size());
    archive(header, version, count);
    for (VirtualBd& board : boards)
        board.Serialize(archive);
    return writeDataFile(path, archive.content(), true);
}
