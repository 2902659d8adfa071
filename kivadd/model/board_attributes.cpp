/*
 * Attribute members with empty bodies; GetModifyableStyle answers false and leaves both lists
 * alone.
 */
#include "kivadd/model/board.h"

bool Board::GetModifyableStyle(QStringList&, QStringList&) { return false; }

void Board::Attribute() {}

void Board::AttribModify(const QString&) {}

void Board::AttribCopy(AcDbObjectIdArray&, const QStringList&) {}

void Board::AttribExtract(const QString&) {}
