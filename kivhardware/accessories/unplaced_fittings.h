#pragma once

// Kinds that no command places. Other modules offer their items, and know them in a drawing by their class.

#include "kivhardware/model/catalogue_fitting.h"

template <class Record> class KIVHARDWARE_API UnplacedFitting : public CatalogueFitting<Record> {
protected:
    std::vector<Holes> Drill() const override { return {}; }
    bool HangsAnywhere() const override { return true; }
};

class KIVHARDWARE_API DrawerSlide : public UnplacedFitting<DrawerSlideData> {
public:
    KIV_CLASS(DrawerSlide, HardWare)
};

class KIVHARDWARE_API Mthinge : public UnplacedFitting<MthingeData> {
public:
    KIV_CLASS(Mthinge, HardWare)
};

class KIVHARDWARE_API DoorSlideWheel : public UnplacedFitting<DoorSlideWheelData> {
public:
    KIV_CLASS(DoorSlideWheel, HardWare)
};

class KIVHARDWARE_API ClothesRodHolder : public UnplacedFitting<ClothesRodHolderData> {
public:
    KIV_CLASS(ClothesRodHolder, HardWare)
};
