#include "platform/drawing/drawing_data.h"

#include <algorithm>

bool AcDbObjectId::isErased() const { return !slot || slot->isGone(); }

AcDbDatabase* AcDbObjectId::database() const { return slot && slot->data ? slot->data->drawing : nullptr; }

QString AcDbObjectId::handle() const {
    return slot ? QString::number(slot->handle, 16).toUpper() : QString();
}

AcDbObject* openObject(AcDbObjectId id, AcDb::OpenMode mode) {
    return id.database() ? id.database()->open(id, mode) : nullptr;
}

AcDbObject::~AcDbObject() = default;

const ResbufList& AcDbObject::xData(const QString& application) const {
    static const ResbufList none;
    const auto found = std::ranges::find_if(extendedData, [&](const auto& list) {
        return application.compare(list.first, Qt::CaseInsensitive) == 0; // faster than a lower-case copy
    });
    return found == extendedData.end() ? none : *found->second;
}

bool AcDbObject::setXData(const ResbufList& list) {
    const QString* name =
        list.empty() || list[0].code != XCode::Application ? nullptr : std::get_if<QString>(&list[0].value);
    const AcDbDatabase& drawing = id.database() ? *id.database() : AcDbDatabase::working();
    if (!name || !drawing.isRegistered(*name))
        return false;
    QString key = name->toLower();
    if (list.size() == 1)
        extendedData.erase(key);
    else
        extendedData[key].replace(list);
    if (id.database())
        id.slot->data->indexXData(id.slot, key);
    return true;
}

AcDbObject& AcDbObject::operator=(const AcDbObject& other) {
    if (this == &other)
        return *this;
    std::map<QString, SharedResbufList> former = std::move(extendedData);
    extendedData = other.extendedData;
    if (id.database()) {
        for (const auto* data : {&former, &extendedData}) {
            for (const auto& [key, list] : *data)
                id.slot->data->indexXData(id.slot, key);
        }
    }
    return *this;
}
