#pragma once

#include "kivhardware/model/hardware.h"
#include "partvault/catalogue/readers.h"

// A fitting whose sizes are those of a record of the catalogue. The record is read anew before every use, so
// a change in the catalogue reaches the holes at once, and the entity at its next rebuild.
template <class Record> class KIVHARDWARE_API CatalogueFitting : public HardWare {
public:
    bool GetDataFromLib() override {
        if (!ReadHwLibData(GetLabel(), record))
            return false;
        price = record.price;
        return true;
    }

    void ReadHwArrayFromLib() { ReadHwLibData(records); }

    std::vector<tagHwLabel> GetHwLabelArray() override {
        ReadHwArrayFromLib();
        std::vector<tagHwLabel> labels;
        for (const Record& item : records)
            labels.push_back(item.label());
        return labels;
    }

    Record record;               // of its own item
    std::vector<Record> records; // of the whole kind
};
