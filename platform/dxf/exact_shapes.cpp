#include "platform/dxf/exact_shapes.h"

#include "platform/dxf/shape_numbers.h"

#include <BinTools.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_Curve.hxx>
#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <Standard_Failure.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Face.hxx>
#include <TopoDS_Vertex.hxx>

#include <QtEndian>

#include <sstream>
#include <zlib.h>

namespace {

constexpr int kLengthSize = 4; // the packed bytes begin with the length of the plain ones

// 0 when it makes no sense: whoever unpacks the shape takes as much memory before he knows better.
size_t announcedLength(const QByteArray& packed) {
    constexpr size_t kBestRatio = 15; // a panel with thousands of holes reaches 9
    const size_t length = packed.size() < kLengthSize ? 0 : qFromBigEndian<quint32>(packed.constData());
    return length <= kBestRatio * packed.size() ? length : 0;
}

// Whether each edge runs where its faces say, and between its ends, as near as its tolerance says. The
// modeller takes that for granted, and may look for hours for what lies somewhere else.
bool fitsTogether(const TopoDS_Shape& shape) {
    constexpr double kNear = 0.1; // and the tolerance
    for (TopExp_Explorer faces(shape, TopAbs_FACE); faces.More(); faces.Next()) {
        const TopoDS_Face& face = TopoDS::Face(faces.Current());
        TopLoc_Location place;
        const Handle(Geom_Surface) surface = BRep_Tool::Surface(face, place);
        for (TopExp_Explorer edges(face, TopAbs_EDGE); edges.More(); edges.Next()) {
            const TopoDS_Edge& edge = TopoDS::Edge(edges.Current());
            double from = 0, to = 0, flatFrom = 0, flatTo = 0;
            const Handle(Geom_Curve) curve = BRep_Tool::Curve(edge, from, to);
            const Handle(Geom2d_Curve) way = BRep_Tool::CurveOnSurface(edge, face, flatFrom, flatTo);
            if (way.IsNull() || surface.IsNull())
                return false;
            for (double part : {0.0, 0.5, 1.0}) {
                const gp_Pnt2d at = way->Value(flatFrom + part * (flatTo - flatFrom));
                const gp_Pnt onFace = surface->Value(at.X(), at.Y()).Transformed(place);
                const gp_Pnt point = curve.IsNull() ? BRep_Tool::Pnt(TopExp::FirstVertex(edge))
                                                    : curve->Value(from + part * (to - from));
                if (!(onFace.Distance(point) < kNear + BRep_Tool::Tolerance(edge)))
                    return false;
            }
            for (const auto& [end, vertex] :
                 {std::pair(from, TopExp::FirstVertex(edge)), std::pair(to, TopExp::LastVertex(edge))}) {
                if (!curve.IsNull() && !(curve->Value(end).Distance(BRep_Tool::Pnt(vertex)) <
                                         kNear + BRep_Tool::Tolerance(vertex)))
                    return false;
            }
        }
    }
    return true;
}

// Gives what qCompress gives, but keeps its buffers. Taking them from the system for each shape and giving
// them back costs several times as much as the packing.
class Packer {
public:
    Packer() { deflateInit(&stream, Z_BEST_SPEED); }
    ~Packer() { deflateEnd(&stream); }
    Packer(const Packer&) = delete;

    QByteArray pack(std::string_view bytes) {
        QByteArray packed(kLengthSize + compressBound(bytes.size()), Qt::Uninitialized);
        qToBigEndian(quint32(bytes.size()), packed.data());
        deflateReset(&stream);
        stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(bytes.data()));
        stream.avail_in = uInt(bytes.size());
        stream.next_out = reinterpret_cast<Bytef*>(packed.data() + kLengthSize);
        stream.avail_out = uInt(packed.size() - kLengthSize);
        return deflate(&stream, Z_FINISH) == Z_STREAM_END ? packed.chopped(stream.avail_out) : QByteArray();
    }

private:
    z_stream stream{};
};

} // namespace

QByteArray packShape(const TopoDS_Shape& shape) {
    try {
        std::ostringstream stream;
        BinTools::Write(shape, stream, false, false, BinTools_FormatVersion_VERSION_4);
        thread_local Packer packer;
        const QByteArray packed = packer.pack(stream.view());
        // The parts of a shape that the modeller has made fit together as well as their tolerances say.
        const bool canBeRead = announcedLength(packed) > 0 && hasSoundNumbers(stream.view());
        return canBeRead ? packed.toHex() : QByteArray();
    } catch (const Standard_Failure&) {
        return {};
    }
}

bool unpackShape(const QByteArray& digits, TopoDS_Shape& shape) {
    const QByteArray packed = QByteArray::fromHex(digits);
    std::string bytes(announcedLength(packed), '\0');
    uLongf length = bytes.size();
    if (bytes.empty() ||
        uncompress(reinterpret_cast<Bytef*>(bytes.data()), &length,
                   reinterpret_cast<const Bytef*>(packed.constData()) + kLengthSize,
                   uLong(packed.size() - kLengthSize)) != Z_OK ||
        length != bytes.size() || !hasSoundNumbers(bytes))
        return false;
    try {
        std::istringstream stream(bytes);
        BinTools::Read(shape, stream);
        return !shape.IsNull() && fitsTogether(shape.Located(TopLoc_Location()));
    } catch (const Standard_Failure&) {
        return false;
    }
}
