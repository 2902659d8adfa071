#pragma once

// The products that can be quoted: "Quotation.mdb", whose tables data/Quotation.sql shows. A product is known
// by its number, which is never given twice, since drawings and files keep it.
//
// A change gives false unless it is stored. While the database isn't open it has no products and takes none.

#include "kivoffice/database/product_fields.h"
#include "kivoffice/export.h"

#include <QStringList>

#include <memory>
#include <vector>

// Says so when the file is missing or unsound. A new installation gets its database first.
KIVOFFICE_API bool OpenQuoDatabase();
KIVOFFICE_API bool NeedQuoDatabase(); // for a command: tries it again, and says again what is wrong
KIVOFFICE_API void CloseQuoDatabase();
// To the database of an earlier release, under numbers above the given one and all that it has given.
void addNewSamples(int lastNumber = 0);

// While this lives, the file can be copied or replaced. An older one in its place goes on with the numbers
// where this one has left off.
class ClosedProductDatabase {
public:
    ClosedProductDatabase();
    ~ClosedProductDatabase();
    ClosedProductDatabase(const ClosedProductDatabase&) = delete;

private:
    int lastNumber = 0;
};

// "D:\LIB\DESK\a1.dwg" is A1; slashes count as backslashes. False for a name without a folder.
KIVOFFICE_API bool kiv_ExtractBlknameFromPathName(const QString& path, QString& blockName);
QString shortDrawingName(const QString& name); // the same, or else the name as it is

// The part of a library drawing's name from the folder "LIB" on, "LIB\…" in capitals; empty for a name
// outside the libraries. It is the same in every installation.
QString libraryPlaceOf(const QString& name);

// A drawing's products name it by the given text, by its place in the library or by its block name.
enum class QuoQueryKind { All = 0, OfClass = 1, OfDrawing = 2, OfType = 3, OfNumber = 6 };

// Reading first takes over the product files of older releases, if there are any.
KIVOFFICE_API void ReadQuoDataFromDb(QuoQueryKind kind, const QString& text, int number,
                                     std::vector<QuotationData>& rows);
KIVOFFICE_API void GetQuoClassList(QStringList& classes); // the two built-in ones first
KIVOFFICE_API bool kiv_ReadQuoDatabyId(int number, std::unique_ptr<QuotationData>& record);
// Whether a product that a drawing keeps a copy of is in this database; `current` is as it is there.
KIVOFFICE_API bool readStoredProduct(const QuotationData& copy, std::unique_ptr<QuotationData>& current);
// A cabinet is quoted as the first of the cabinet units that have its code and type.
KIVOFFICE_API std::vector<QuotationData> cabinetProducts(const QString& code, const QString& type);
KIVOFFICE_API bool kiv_ReadCabDataFromDB(const QString& code, const QString& type, QuotationData& record);

KIVOFFICE_API bool AddQuoDataToDb(std::vector<QuotationData>& records); // all or none; they get their numbers
KIVOFFICE_API bool AddOneQuoDataToDb(QuotationData& record);
KIVOFFICE_API bool UpdateQuoDataInDb(const QuotationData& record);
KIVOFFICE_API bool DeleteQuoDataInDb(int number);
KIVOFFICE_API bool DeleteQuoClassInDb(const QString& className); // with its products
KIVOFFICE_API bool RenameQuoClassInDb(const QString& oldName, const QString& newName);
