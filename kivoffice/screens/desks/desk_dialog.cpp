/*
 * Asks for the kind and sizes of a desk top and has boards placed until the user closes the
 * dialog. Each kind has a page that holds its own sizes, and request() copies those of the chosen
 * page and adds the kind. The choice list, the pages, the pictures and
 * tagScreenTableBoardData::Kind are tied together only by their index, so they must keep one
 * order. The command shows the same dialog object again after each round and counts the boards
 * that it can take back.
 */
#include "kivadd/shell/piece_size.h"
#include "kivadd/shell/remembering_dialog.h"
#include "kivoffice/screens/desks/desk_boards.h"
#include "platform/editor/commands.h"
#include "widgets/diagram.h"

namespace {

// The sizes of one kind of desk top.
struct DeskPage : Dialog {
    // Height and thickness start alike for each kind, so what `defaults` holds for them is
    // overwritten. The kind stays None here, and request() fills it in.
    DeskPage(int number, const tagScreenTableBoardData& defaults) : Dialog(number), sizes(defaults) {
        sizes.height = 710;
        sizes.thick = 30;
    }

    void heightRows(int heightId, int thickId) {
        row(label("台面高度H："), pieceSize(edit(heightId, sizes.height)));
        row(label("板厚："), pieceSize(edit(thickId, sizes.thick)));
    }

    tagScreenTableBoardData sizes;
};

// Serves two kinds, the straight and the U-shaped top, which differ here only in the depth they
// start with: 700 and 1800.
struct CScreenTableLineDlg : DeskPage {
    explicit CScreenTableLineDlg(double depth) : DeskPage(1596, {.depth1 = depth}) {
        row(label("深度W："), pieceSize(edit(1007, sizes.depth1)));
        heightRows(1008, 1006);
    }
};

struct CScreenTableWholeDlg : DeskPage {
    CScreenTableWholeDlg() : DeskPage(1598, {.depth1 = 700, .depth2 = 600, .radius = 100}) {
        row(label("主桌面深W1："), pieceSize(edit(1011, sizes.depth1)));
        row(label("輔桌面深W2："), pieceSize(edit(1012, sizes.depth2)));
        heightRows(1014, 1013);
        row(label("轉角半徑R："), edit(1015, sizes.radius).range(0, kLargestPiece));
        row(radio(1009, "右邊", m_Right).hidden(), radio(1010, "左邊", m_Right).hidden());
    }

    int m_Right = 0; // only remembered: the picked screens decide
};

struct CScreenTableCornerDlg : DeskPage {
    CScreenTableCornerDlg() : DeskPage(1595, {.depth1 = 700, .radius = 300}) {
        row(label("深度W："), pieceSize(edit(1016, sizes.depth1)));
        heightRows(1018, 1017);
        row(label("半徑R："), edit(1019, sizes.radius).range(0, kLargestPiece));
    }
};

struct CScreenTableSideDlg : DeskPage {
    CScreenTableSideDlg() : DeskPage(1597, {.radius = 800}) {
        heightRows(1003, 1004);
        row(label("半徑R："), pieceSize(edit(1005, sizes.radius)));
    }
};

class CScreenTableBoardDlg : public RememberingDialog {
public:
    static constexpr int kTakeBack = 127;

    CScreenTableBoardDlg() : RememberingDialog(1594, "屏風桌板布置") {
        row(label("桌板類型："),
            choice(kKinds, kind,
                   {"直桌板", "一體桌板", "轉角桌板", "外緣桌板(90度)", "外緣桌板(180度)", "U型桌板"})
                .onChange([this] { changeKind(); }));
        columns(picture(kPicture, pictureOf(0)), pages(kPages, {kindPages.begin(), kindPages.end()}));
        buttons(ok("布置(&L)"), button(1321, "<<回退(&U)", [this] { endDialog(kTakeBack); }), cancel("結束"),
                help("CScreenTableBoardDlg"));
    }

    tagScreenTableBoardData request() const {
        tagScreenTableBoardData desk = kindPages[kind]->sizes;
        desk.kind = kind;
        return desk;
    }

    void onInit() override {
        RememberingDialog::onInit();
        // The hidden pages need this too: showKind() only switches between pages and doesn't
        // refresh their fields.
        for (Dialog* page : kindPages)
            page->updateData(false);
        // The cast turns a negative kind into a huge number, so one comparison covers both sides:
        // -1 and 6 both fall back to page 0.
        showKind(size_t(kind) < kindPages.size() ? kind : 0);
    }

private:
    static constexpr int kKinds = 1000, kPages = 1001, kPicture = 1002;

    static QPixmap pictureOf(int kind) {
        constexpr int kPictures[] = {803, 804, 117, 805, 806, 116};
        return diagram(QString(":/kivoffice/%1.svg").arg(kPictures[kind]));
    }

    // Not from a page with a wrong entry, which would then be refused unseen.
    void changeKind() {
        // The list already stands on the new kind, but the pages still show the old one, so this
        // is the page being left. If its entries are refused, showKind() sets the list back to it.
        const int before = index(kPages);
        showKind(kindPages[before]->updateData() ? index(kKinds) : before);
    }

    void showKind(int shown) {
        setIndex(kKinds, shown);
        setIndex(kPages, shown);
        setPixmap(kPicture, pictureOf(shown));
    }

    Remembered remembered() override {
        std::vector<StoredValue> values = {
            {"BrdStyle", kind},
            {"ldlg.m_Width", ldlg.sizes.depth1},
            {"wdlg.m_ZWidth", wdlg.sizes.depth1},
            {"wdlg.m_FWidth", wdlg.sizes.depth2},
            {"wdlg.m_Radius", wdlg.sizes.radius},
            {"wdlg.m_Right", wdlg.m_Right},
            {"cdlg.m_Width", cdlg.sizes.depth1},
            {"cdlg.m_Radius", cdlg.sizes.radius},
            {"sdlg.m_Radius", sdlg.sizes.radius},
            {"sdlg2.m_Radius", sdlg2.sizes.radius},
            {"ldlg2.m_Width", ldlg2.sizes.depth1},
        };
        // In the order of kindPages, where ldlg2 comes last. A different order would store the
        // height and thickness of one kind under the name of another.
        const QStringList names = {"ldlg", "wdlg", "cdlg", "sdlg", "sdlg2", "ldlg2"};
        for (int page = 0; page < names.size(); ++page) {
            values.emplace_back(names[page] + ".m_Height", kindPages[page]->sizes.height);
            values.emplace_back(names[page] + ".m_Thick", kindPages[page]->sizes.thick);
        }
        return {"CScreenTableBoardDlg", values};
    }

    int kind = 0;
    CScreenTableLineDlg ldlg{700}, ldlg2{1800};
    CScreenTableWholeDlg wdlg;
    CScreenTableCornerDlg cdlg;
    CScreenTableSideDlg sdlg, sdlg2;
    // Indexed by kind, in the order of the enum. The pointers lead to this dialog's own members,
    // so in a copied dialog they would still lead to the original's pages.
    const std::vector<DeskPage*> kindPages{&ldlg, &wdlg, &cdlg, &sdlg, &sdlg2, &ldlg2};
};

} // namespace

// Only boards of this run are counted, so taking back can't reach the user's earlier work: after
// two boards, a third take-back just shows the dialog again.
void cmd_FsDeskBdFix() {
    CScreenTableBoardDlg dialog;
    int placed = 0;
    for (;;) {
        const int result = dialog.exec();
        if (result == Dialog::OK) {
            // Adds 1 for a board and 0 for none. A failed placing leaves no undo group, and
            // counting it would make a later "U" undo something else.
            placed += placeDeskBoard(dialog.request());
        } else if (result != CScreenTableBoardDlg::kTakeBack) {
            return;
        } else if (placed > 0) {
            acedCommand("U");
            --placed;
        }
    }
}
