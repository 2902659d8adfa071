#pragma once

// The products that a new database begins with. "Quotation.sql" makes them, and notes in the database which
// was the last.

#include "kivadd/material/material_records.h"
#include "platform/sql/connection.h"

#include <vector>

bool createSampleDatabase(const QString& path);

// Those that the database hasn't begun with, as it comes from an earlier release. Left out are those whose
// code or drawing has a product already. None for a database that didn't begin with samples.
bool mayLackSamples(CDatabase& database); // a quick answer for every start
std::vector<QuotationData> samplesNewTo(CDatabase& database);
bool noteAllSamples(CDatabase& database); // as offered
