#include "platform/drawing/database.h"
#include "platform/drawing/curve_entities.h"
#include "platform/geometry/plane.h"

bool AcDbObjectId::isErased() const { return true; }
AcDbDatabase* AcDbObjectId::database() const { return nullptr; }
QString AcDbObjectId::handle() const { return {}; }
AcDbObject::~AcDbObject() = default;
const ResbufList& AcDbObject::xData(const QString&) const { static const ResbufList none; return none; }
bool AcDbObject::setXData(const ResbufList&) { return false; }
AcDbObject* openObject(AcDbObjectId, AcDb::OpenMode) { return nullptr; }

void AcDbExtents::addPoint(const AcGePoint3d&) {}
void AcDbExtents::addExt(const AcDbExtents&) {}
AcDbEntity::AcDbEntity() = default;
bool AcDbEntity::setLayer(const QString&) { return false; }
bool AcDbEntity::setLinetype(const QString&) { return false; }
void AcDbEntity::setPropertiesFrom(const AcDbEntity&) {}
bool AcDbEntity::transformBy(const AcGeMatrix3d&) { return false; }
void AcDbEntity::highlight() const {}
void AcDbEntity::unhighlight() const {}
bool AcDbEntity::isHighlighted() const { return false; }
EntityList AcDbEntity::explode() const { return {}; }

bool AcDbCurve::isPlanar(AcGePlane*) const { return false; }
bool AcDbCurve::getStartPoint(AcGePoint3d&) const { return false; }
bool AcDbCurve::getEndPoint(AcGePoint3d&) const { return false; }
double AcDbCurve::length() const { return 0; }
bool AcDbCurve::getArea(double&) const { return false; }
bool AcDbCurve::getPointAtDist(double, AcGePoint3d&) const { return false; }
bool AcDbCurve::getDistAtPoint(const AcGePoint3d&, double&) const { return false; }
bool AcDbCurve::getFirstDeriv(const AcGePoint3d&, AcGeVector3d&) const { return false; }
bool AcDbCurve::getClosestPointTo(const AcGePoint3d&, AcGePoint3d&, bool) const { return false; }
std::vector<AcGePoint3d> AcDbCurve::points(int) const { return {}; }
bool AcDbCurve::getOffsetCurves(double, std::vector<std::unique_ptr<AcDbCurve>>&) const { return false; }
bool AcDbCurve::getSplitCurves(const std::vector<AcGePoint3d>&, std::vector<std::unique_ptr<AcDbCurve>>&) const { return false; }
bool AcDbCurve::extendTo(bool, const AcGePoint3d&) { return false; }
bool AcDbCurve::reverseCurve() { return false; }
std::vector<AcGePoint3d> AcDbCurve::intersectWith(const AcDbCurve&, bool, bool) const { return {}; }
bool AcDbCurve::getGeomExtents(AcDbExtents&) const { return false; }
bool AcDbLine::transformGeometry(const AcGeMatrix3d&) { return false; }
bool AcDbCircle::getGeomExtents(AcDbExtents&) const { return false; }
bool AcDbCircle::transformGeometry(const AcGeMatrix3d&) { return false; }
bool AcDbArc::transformGeometry(const AcGeMatrix3d&) { return false; }
bool AcDbEllipse::isClosed() const { return false; }
bool AcDbEllipse::transformGeometry(const AcGeMatrix3d&) { return false; }
bool AcDbSpline::isClosed() const { return false; }
bool AcDbSpline::transformGeometry(const AcGeMatrix3d&) { return false; }
AcGePoint3d AcDbPolyline::getPointAt(int) const { return {}; }
AcGeMatrix3d AcDbPolyline::getEcs() const { return {}; }
bool AcDbPolyline::transformGeometry(const AcGeMatrix3d&) { return false; }
bool AcDb3dPolyline::transformGeometry(const AcGeMatrix3d&) { return false; }

bool AcDbPoint::getGeomExtents(AcDbExtents&) const { return false; }
bool AcDbPoint::transformGeometry(const AcGeMatrix3d&) { return false; }
bool AcDbText::getGeomExtents(AcDbExtents&) const { return false; }
bool AcDbText::transformGeometry(const AcGeMatrix3d&) { return false; }
bool AcDbFace::getGeomExtents(AcDbExtents&) const { return false; }
bool AcDbFace::transformGeometry(const AcGeMatrix3d&) { return false; }
bool AcDbAlignedDimension::getGeomExtents(AcDbExtents&) const { return false; }
bool AcDbAlignedDimension::transformGeometry(const AcGeMatrix3d&) { return false; }
bool AcDbRadialDimension::getGeomExtents(AcDbExtents&) const { return false; }
bool AcDbRadialDimension::transformGeometry(const AcGeMatrix3d&) { return false; }

std::unique_ptr<AcDbObject> AcDbBlockTableRecord::copy() const { return {}; }
AcDbObjectId AcDbBlockTableRecord::append(std::unique_ptr<AcDbEntity>) { return {}; }
AcDbObjectIdArray AcDbBlockTableRecord::entities() const { return {}; }
AcGeMatrix3d AcDbBlockReference::blockTransform() const { return {}; }
bool AcDbBlockReference::setBlockTransform(const AcGeMatrix3d&) { return false; }
bool AcDbBlockReference::getGeomExtents(AcDbExtents&) const { return false; }
EntityList AcDbBlockReference::explode() const { return {}; }
bool AcDbBlockReference::transformGeometry(const AcGeMatrix3d&) { return false; }

AcDbObjectIdArray AcDbGroup::entities() const { return {}; }
bool AcDbGroup::has(AcDbObjectId) const { return false; }
void AcDbGroup::append(AcDbObjectId) {}
void AcDbGroup::remove(AcDbObjectId) {}
void AcDbGroup::clear() {}
void AcDbGroup::highlightAll(bool) const {}

struct AcDbDatabase::Private {};
AcDbDatabase::AcDbDatabase() = default;
AcDbDatabase::~AcDbDatabase() = default;
AcDbDatabase& AcDbDatabase::working() { static AcDbDatabase db; return db; }
std::unique_ptr<AcDbDatabase> AcDbDatabase::replaceWorking(std::unique_ptr<AcDbDatabase>) { return {}; }
AcDbObjectId AcDbDatabase::modelSpace() const { return {}; }
AcDbObjectId AcDbDatabase::paperSpace() const { return {}; }
AcDbObjectId AcDbDatabase::addBlock(const QString&, const AcGePoint3d&) { return {}; }
AcDbObjectId AcDbDatabase::findBlock(const QString&) const { return {}; }
AcDbObjectIdArray AcDbDatabase::blocks() const { return {}; }
int AcDbDatabase::purgeBlocks(bool) { return 0; }
AcDbObjectIdArray AcDbDatabase::entities() const { return {}; }
AcDbObjectId AcDbDatabase::lastEntity() const { return {}; }
AcDbObjectId AcDbDatabase::nextEntity(AcDbObjectId) const { return {}; }
AcDbObjectIdArray AcDbDatabase::entitiesWithXData(const QString&) const { return {}; }
AcDbObjectId AcDbDatabase::append(std::unique_ptr<AcDbEntity>) { return {}; }
bool AcDbDatabase::erase(AcDbObjectId) { return false; }
AcDbObjectId AcDbDatabase::objectByHandle(const QString&) const { return {}; }
AcDbObjectIdArray AcDbDatabase::deepClone(const AcDbObjectIdArray&, AcDbObjectId) { return {}; }
AcDbObjectId AcDbDatabase::cloneWithMatrix(AcDbObjectId, const AcGeMatrix3d&) { return {}; }
AcDbObjectId AcDbDatabase::addLayer(const QString&, bool) { return {}; }
AcDbObjectId AcDbDatabase::findLayer(const QString&) const { return {}; }
QStringList AcDbDatabase::layerNames() const { return {}; }
bool AcDbDatabase::isLayerFrozen(const QString&) const { return false; }
QString AcDbDatabase::currentLayer() const { return {}; }
bool AcDbDatabase::setCurrentLayer(const QString&) { return false; }
AcDbObjectId AcDbDatabase::addRecord(std::unique_ptr<AcDbSymbolTableRecord>) { return {}; }
AcDbObjectId AcDbDatabase::currentDimensionStyle() const { return {}; }
void AcDbDatabase::setCurrentDimensionStyle(AcDbObjectId) {}
bool AcDbDatabase::registerApplication(const QString&) { return false; }
bool AcDbDatabase::isRegistered(const QString&) const { return false; }
QStringList AcDbDatabase::applications() const { return {}; }
AcDbObjectId AcDbDatabase::addGroup(const QString&, const QString&) { return {}; }
AcDbObjectId AcDbDatabase::findGroup(const QString&) const { return {}; }
AcDbObjectIdArray AcDbDatabase::groups() const { return {}; }
AcDbObjectIdArray AcDbDatabase::groupsOf(AcDbObjectId) const { return {}; }
bool AcDbDatabase::orthomode() const { return false; }
void AcDbDatabase::setOrthomode(bool) {}
void AcDbDatabase::beginUndoStep() {}
void AcDbDatabase::endUndoStep() {}
void AcDbDatabase::beginUndoGroup() {}
void AcDbDatabase::endUndoGroup() {}
bool AcDbDatabase::undo() { return false; }
bool AcDbDatabase::redo() { return false; }
bool AcDbDatabase::save(const QString&, QString*) { return false; }
std::unique_ptr<AcDbDatabase> AcDbDatabase::read(const QString&, QString*) { return {}; }
QString AcDbDatabase::fileName() const { return {}; }
void AcDbDatabase::setFileName(const QString&) {}
bool AcDbDatabase::isModified() const { return false; }
AcDbObjectId AcDbDatabase::insert(const QString&, const AcDbDatabase&) { return {}; }
AcDbObjectIdArray AcDbDatabase::insertExploded(const AcDbDatabase&, const AcGeMatrix3d&) { return {}; }
std::unique_ptr<AcDbDatabase> AcDbDatabase::wblock(const AcDbObjectIdArray&, const AcGePoint3d&) const { return {}; }
AcDbObject* AcDbDatabase::open(AcDbObjectId, AcDb::OpenMode) { return nullptr; }
AcDbObjectId AcDbDatabase::findRecord(const RuntimeClass&, const QString&) const { return {}; }
AcDbObjectIdArray AcDbDatabase::records(const RuntimeClass&) const { return {}; }
