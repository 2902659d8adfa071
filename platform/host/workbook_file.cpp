#include "platform/host/workbook.h"

#include "platform/file_bytes.h"

#include <QDate>
#include <QImageReader>
#include <QPainter>
#include <QRegularExpression>
#include <QTemporaryDir>

#include <filesystem>
#include <map>
#include <numeric>
#include <optional>

#include <xlsxwriter.h>

namespace {

// Widths count the digits of the sheet's letters, heights are in points.
constexpr double kAir = 3, kNarrowest = 6, kWidest = 40;
constexpr double kUprightPage = 90;    // fills an A4 page
constexpr double kWidestUpright = 125; // still shrinks onto it
constexpr double kLineHeight = 13, kRowAir = 4, kTitleHeight = 36, kTallestRow = 409;
constexpr double kPixelsPerDigit = 7, kPixelsBetweenColumns = 5, kPointsPerPixel = 0.75;
constexpr double kPaperWidth = 8.27, kPaperHeight = 11.69, kPointsPerInch = 72;
constexpr double kSideMargin = 0.5, kTopMargin = 0.6, kBottomMargin = 0.75; // inches, as the paper's size
constexpr int kPictureAir = 4, kLargestPicture = 530;                       // pixels
constexpr int kA4 = 9, kLongestText = 32767;
constexpr lxw_color_t kRules = 0x808080, kTitleTint = 0xD9E2EC, kHeadingTint = 0xF0F4F8,
                      kRemarkInk = 0x505050;

// Chinese signs count twice.
double widthOf(const QString& text) {
    constexpr char16_t kFirstWideSign = 0x1100;
    double width = 0;
    for (const QChar sign : text)
        width += sign.unicode() >= kFirstWideSign ? 2 : sign.isUpper() ? 1.2 : 1;
    return width;
}

double heightOf(const QString& text, double width) {
    return std::max(1.0, std::ceil(widthOf(text) / (width - kAir))) * kLineHeight + kRowAir;
}

std::optional<double> numberIn(const QString& cell, Workbook::Content content) {
    static const QRegularExpression plain(R"(^-?\d{1,15}(\.\d+)?$)");
    if ((content == Workbook::Number || content == Workbook::Money) && plain.match(cell).hasMatch())
        return cell.toDouble();
    return {};
}

QString shownText(const QString& cell, Workbook::Content content) {
    const std::optional<double> money = content == Workbook::Money ? numberIn(cell, content) : std::nullopt;
    return money ? QLocale(QLocale::English).toString(*money, 'f', 2) : cell;
}

// A number's format, for positive ones, negative ones, zero and texts. "_0" leaves a digit's width free. An
// indent on the right would do the same, but some programs drop it in a run of numbers.
QByteArray withAirBehind(const QString& digits) {
    return QString("%1_0;-%1_0;%1_0;@_0").arg(digits).toUtf8();
}

// The file is XML, which can't hold every character, and its readers take "_x0041_" for an "A".
QByteArray storedText(QString text) {
    static const QRegularExpression unprintable(R"([\x00-\x09\x0B-\x1F\x{FFFE}\x{FFFF}])");
    static const QRegularExpression escapeLike("_(?=x[[:xdigit:]]{4}_)");
    return text.replace(unprintable, " ").replace(escapeLike, "_x005F_").left(kLongestText).toUtf8();
}

QString headingOf(const Workbook::Column& column) {
    const char* unit = column.content == Workbook::Size    ? " (mm)"
                       : column.content == Workbook::Money ? " (元)"
                                                           : "";
    static const QRegularExpression ownUnit("[(（]"); // of a title that the user has written
    return column.title.isEmpty() || column.title.contains(ownUnit) ? column.title : column.title + unit;
}

bool spansTable(const Workbook::Row& row) {
    return row.kind == Workbook::Row::Heading || row.kind == Workbook::Row::Remark;
}

// One workbook on its way into a folder of its own, where its pictures wait too.
class SheetWriter {
public:
    SheetWriter(const Workbook& book, const QTemporaryDir& folder)
        : book(book), columns(book.columns), folder(folder),
          pictureSize(book.pictureSize.expandedTo({1, 1}).boundedTo({kLargestPicture, kLargestPicture})) {}

    bool write(const QString& path) {
        QByteArray parts = QFile::encodeName(folder.path());
        lxw_workbook_options options{.tmpdir = parts.data()};
        file = workbook_new_opt(QFile::encodeName(path), &options);
        if (!file)
            return false;
        const QByteArray name = book.title.toUtf8();
        const bool nameFits = !name.isEmpty() && workbook_validate_sheet_name(file, name) == LXW_NO_ERROR;
        sheet = workbook_add_worksheet(file, nameFits ? name.constData() : nullptr);
        makeFormats();
        measureColumns();
        writeHead();
        setUpPage();
        for (const Workbook::Row& row : book.rows)
            spansTable(row) ? writeSpanningRow(row) : writeCells(row);
        breakPages();
        const bool hasRoom = hasRoomForParts();
        return workbook_close(file) == LXW_NO_ERROR && hasRoom && sound;
    }

private:
    // The library passes each part through the folder and doesn't notice when it is cut short there.
    bool hasRoomForParts() const {
        constexpr size_t kBytesPerCell = 200, kLeast = 1 << 20; // generous
        std::error_code error;
        return std::filesystem::space(QFile::encodeName(folder.path()).data(), error).available >
               kLeast + kBytesPerCell * line * columns.size() + textBytes;
    }

    // Every system has letters of this font's measures, and in this size a digit is as wide for all programs.
    // With another, the columns' widths would be anyone's guess, and so would the ends of the pages.
    static void setFont(lxw_format* format) {
        format_set_font_name(format, "Arial");
        format_set_font_size(format, 9);
    }

    lxw_format* newFormat(int alignment, bool ruled = true) {
        lxw_format* format = workbook_add_format(file);
        setFont(format);
        format_set_align(format, alignment);
        format_set_align(format, LXW_ALIGN_VERTICAL_CENTER);
        format_set_text_wrap(format);
        if (alignment == LXW_ALIGN_LEFT)
            format_set_indent(format, 1);
        if (ruled) {
            format_set_border(format, LXW_BORDER_THIN);
            format_set_border_color(format, kRules);
        }
        return format;
    }

    lxw_format* tinted(int alignment, lxw_color_t tint) {
        lxw_format* format = newFormat(alignment);
        format_set_bold(format);
        format_set_bg_color(format, tint);
        return format;
    }

    void makeFormats() {
        setFont(STAILQ_FIRST(file->formats)); // the sheet's own, in whose digits widths are counted
        for (const auto content :
             {Workbook::Text, Workbook::Size, Workbook::Number, Workbook::Money, Workbook::Picture}) {
            const int alignment = content <= Workbook::Size ? LXW_ALIGN_LEFT : LXW_ALIGN_RIGHT;
            item[content] = newFormat(alignment);
            sum[content] = tinted(alignment, kHeadingTint);
        }
        for (const auto& formats : {item, sum}) {
            format_set_num_format(formats.at(Workbook::Number), withAirBehind("General"));
            format_set_num_format(formats.at(Workbook::Money), withAirBehind("#,##0.00"));
        }
        remark = newFormat(LXW_ALIGN_LEFT);
        format_set_font_color(remark, kRemarkInk);
    }

    void measureColumns() {
        for (const Workbook::Row& row : book.rows)
            if (!spansTable(row) && row.cells.size() > qsizetype(columns.size()))
                columns.resize(row.cells.size());
        columns.resize(std::max<size_t>(columns.size(), 1));
        for (int i = 0; i < int(columns.size()); i++) {
            double width = widthOf(headingOf(columns[i]));
            for (const Workbook::Row& row : book.rows)
                if (!spansTable(row) && !(i == 0 && row.kind == Workbook::Row::Sum))
                    width = std::max(width, widthOf(shownText(row.cells.value(i), columns[i].content)));
            widths.push_back(
                columns[i].content == Workbook::Picture
                    ? std::max(kNarrowest, (pictureSize.width() + 2 * kPictureAir) / kPixelsPerDigit)
                    : std::clamp(width + kAir, kNarrowest, kWidest));
        }
        const double stretch = std::max(1.0, kUprightPage / tableWidth());
        for (int i = 0; i < int(columns.size()); i++) {
            widths[i] = std::ceil(widths[i] * stretch);
            worksheet_set_column(sheet, i, i, widths[i], nullptr);
        }
    }

    double tableWidth() const { return std::accumulate(widths.begin(), widths.end(), 0.0); }

    bool isLandscape() const { return tableWidth() > kWidestUpright; }

    void writeHead() {
        lxw_format* title = newFormat(LXW_ALIGN_CENTER, false);
        format_set_bold(title);
        format_set_font_size(title, 18);
        writeAcross(book.title, columns.size(), title);
        endRow(kTitleHeight);
        lxw_format* plain = newFormat(LXW_ALIGN_LEFT, false);
        for (const QString& note : book.notes) {
            writeAcross(note, columns.size(), plain);
            endRow(heightOf(note, tableWidth()));
        }
        lxw_format* head = tinted(LXW_ALIGN_CENTER, kTitleTint);
        double height = 0;
        for (int i = 0; i < int(columns.size()); i++) {
            const QString heading = headingOf(columns[i]);
            writeText(i, heading, head);
            height = std::max(height, heightOf(heading, widths[i]));
        }
        worksheet_repeat_rows(sheet, line, line);
        endRow(height + kRowAir);
        worksheet_freeze_panes(sheet, line, 0);
    }

    void setUpPage() {
        worksheet_set_paper(sheet, kA4);
        if (isLandscape())
            worksheet_set_landscape(sheet);
        worksheet_set_margins(sheet, kSideMargin, kSideMargin, kTopMargin, kBottomMargin);
        worksheet_fit_to_pages(sheet, 1, 0);
        worksheet_center_horizontally(sheet);
        const QString subject = QString(book.subject).replace('&', "&&");
        const QString date = QDate::currentDate().toString(Qt::ISODate);
        worksheet_set_header(sheet, storedText("&L" + subject + "&R" + date));
        worksheet_set_footer(sheet, "&C第 &P 頁，共 &N 頁");
        worksheet_gridlines(sheet, LXW_HIDE_ALL_GRIDLINES);
        worksheet_ignore_errors(sheet, LXW_IGNORE_NUMBER_STORED_AS_TEXT, "A1:XFD1048576");
    }

    // How much of the rows' height a page takes once it is shrunk to the paper's width. A little is left
    // free, since each program measures the columns in its own way.
    double pageHeight() const {
        constexpr double kFilled = 0.98;
        const double width = (isLandscape() ? kPaperHeight : kPaperWidth) - 2 * kSideMargin;
        const double height = (isLandscape() ? kPaperWidth : kPaperHeight) - kTopMargin - kBottomMargin;
        const double table = tableWidth() * kPixelsPerDigit + columns.size() * kPixelsBetweenColumns;
        const double shrunk = table * kPointsPerPixel / (width * kPointsPerInch);
        return kFilled * height * kPointsPerInch * std::max(1.0, shrunk);
    }

    // In a numbered table, a row without a number goes on with the one above.
    bool staysWith(const Workbook::Row& row, const Workbook::Row& above) const {
        return above.kind == Workbook::Row::Heading || row.kind == Workbook::Row::Remark ||
               row.kind == Workbook::Row::Sum ||
               (columns.front().content == Workbook::Number && row.cells.value(0).trimmed().isEmpty());
    }

    // A page that simply runs full may end with a heading, or in the middle of an item.
    void breakPages() {
        if (std::ranges::adjacent_find(book.rows, [this](auto& above, auto& row) {
                return staysWith(row, above);
            }) == book.rows.end())
            return;
        const size_t head = heights.size() - book.rows.size();
        const double page = pageHeight(), titles = heights[head - 1];
        std::vector<lxw_row_t> breaks;
        double filled = std::accumulate(heights.begin(), heights.begin() + head, 0.0);
        for (size_t first = 0, end = 0; first < book.rows.size(); first = end) {
            double together = heights[head + end++];
            while (end < book.rows.size() && staysWith(book.rows[end], book.rows[end - 1]))
                together += heights[head + end++];
            if (first > 0 && filled + together > page && breaks.size() < LXW_BREAKS_MAX) {
                breaks.push_back(lxw_row_t(head + first));
                filled = titles;
            }
            filled += together;
        }
        breaks.push_back(0); // ends the list
        check(worksheet_set_h_pagebreaks(sheet, breaks.data()));
    }

    void writeSpanningRow(const Workbook::Row& row) {
        const QString text = row.cells.join(' ').simplified();
        writeAcross(text, columns.size(), row.kind == Workbook::Row::Heading ? sum[Workbook::Text] : remark);
        endRow(heightOf(text, tableWidth()));
    }

    void writeCells(const Workbook::Row& row) {
        const bool isSum = row.kind == Workbook::Row::Sum;
        int i = 0;
        if (isSum) {
            for (i = 1; i < int(columns.size()) && row.cells.value(i).isEmpty();)
                i++;
            writeAcross(row.cells.value(0), i, sum[Workbook::Number]);
        }
        double height = kLineHeight + kRowAir;
        for (; i < int(columns.size()); i++) {
            const QString cell = row.cells.value(i).trimmed();
            const Workbook::Content content = columns[i].content;
            height = std::max(height, writeCell(i, cell, (isSum ? sum : item)[content]));
        }
        endRow(height);
    }

    // Gives the height that the cell needs.
    double writeCell(int column, const QString& cell, lxw_format* format) {
        if (columns[column].content == Workbook::Picture) {
            writeText(column, {}, format);
            return placePicture(column, cell) ? (pictureSize.height() + 2 * kPictureAir) * kPointsPerPixel
                                              : 0;
        }
        if (const std::optional<double> number = numberIn(cell, columns[column].content))
            check(worksheet_write_number(sheet, line, column, *number, format));
        else
            writeText(column, cell, format);
        return heightOf(shownText(cell, columns[column].content), widths[column]);
    }

    void writeText(int column, const QString& text, lxw_format* format) {
        const QByteArray stored = storedText(text);
        textBytes += stored.size();
        check(worksheet_write_string(sheet, line, column, stored, format));
    }

    void writeAcross(const QString& text, size_t count, lxw_format* format) {
        if (count > 1)
            check(worksheet_merge_range(sheet, line, 0, line, count - 1, "", format));
        writeText(0, text, format);
    }

    void endRow(double height) {
        heights.push_back(std::min(height, kTallestRow));
        worksheet_set_row(sheet, line++, heights.back(), nullptr);
    }

    bool placePicture(int column, const QString& source) {
        const auto [known, isNew] = pictures.try_emplace(source);
        if (isNew)
            known->second = preparePicture(source);
        if (known->second.isEmpty())
            return false;
        lxw_image_options options{};
        options.x_offset = int(widths[column] * kPixelsPerDigit - pictureSize.width()) / 2 + 2;
        options.y_offset = kPictureAir;
        options.x_scale = options.y_scale = 1.0 / kSharpness;
        options.object_position = LXW_OBJECT_MOVE_AND_SIZE;
        options.description = const_cast<char*>("");
        check(worksheet_insert_image_opt(sheet, line, column, known->second, &options));
        return true;
    }

    // A file of any kind and size becomes a small one that fills the cell's frame. None if it is no picture.
    QByteArray preparePicture(const QString& source) {
        constexpr int kScreenDotsPerMetre = 3780, kQuality = 90;
        QImageReader reader(source);
        reader.setAutoTransform(true);
        QImage picture = source.isEmpty() ? QImage() : reader.read();
        if (picture.isNull())
            return {};
        QImage frame(pictureSize * kSharpness, QImage::Format_RGB32);
        frame.fill(Qt::white);
        frame.setDotsPerMeterX(kScreenDotsPerMetre);
        frame.setDotsPerMeterY(kScreenDotsPerMetre);
        picture = picture.scaled(frame.size(), Qt::KeepAspectRatio, Qt::SmoothTransformation);
        QPainter(&frame).drawImage((frame.width() - picture.width()) / 2,
                                   (frame.height() - picture.height()) / 2, picture);
        const QString path = folder.filePath(QString::number(pictures.size()) + ".jpg");
        sound = frame.save(path, nullptr, kQuality) && sound;
        return QFile::encodeName(path);
    }

    void check(lxw_error result) { sound = sound && result == LXW_NO_ERROR; }

    static constexpr int kSharpness = 2; // paper has finer dots than a screen

    const Workbook& book;
    std::vector<Workbook::Column> columns;
    const QTemporaryDir& folder;
    const QSize pictureSize;
    std::vector<double> widths, heights;
    std::map<QString, QByteArray> pictures;

    lxw_workbook* file = nullptr;
    lxw_worksheet* sheet = nullptr;
    std::map<Workbook::Content, lxw_format*> item, sum;
    lxw_format* remark = nullptr;
    lxw_row_t line = 0;
    size_t textBytes = 0;
    bool sound = true;
};

} // namespace

bool writeWorkbook(const Workbook& book, const QString& path) {
    const QTemporaryDir folder;
    QFile made(folder.filePath("book.xlsx"));
    if (!folder.isValid() || !SheetWriter(book, folder).write(made.fileName()) ||
        !made.open(QIODevice::ReadOnly))
        return false;
    return replaceBytesOfFile(path, made.readAll());
}
