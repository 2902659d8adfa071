#include "platform/dxf/exact_shapes.h"

#include "platform/dxf/shape_numbers.h"

#include <BinTools.hxx>
#include <BinTools_ShapeSet.hxx>
#include <BRep_Tool.hxx>
#include <Geom2d_Curve.hxx>
#include <Geom_Curve.hxx>
#include <Geom_Surface.hxx>
#include <Standard_Failure.hxx>
#include <TopExp.hxx>
#include <TopExp_Explorer.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Vertex.hxx>

#include <QtEndian>

#include <cmath>
#include <span>
#include <sstream>
#include <unordered_map>
#include <zlib.h>

namespace {

constexpr int kLengthSize = 4; // the packed bytes begin with the length of the plain ones

// The modeller's reader follows every number that names a part. This one looks at them first.
class CheckedShapeSet : public BinTools_ShapeSet {
public:
    explicit CheckedShapeSet(std::string_view bytes)
        : mostParts(kPartsPerByte * bytes.size()), numbers(bytes) {}

    void ReadShape(const TopAbs_ShapeEnum type, std::istream& in, TopoDS_Shape& shape) override {
        static constexpr const char* ofVertex[] = {"rcl", "rfsl", "rrsl"};
        static constexpr const char* ofEdge[] = {"clp", "fslp", "ffbslp", "bslsl"};
        const std::streampos start = in.tellg();
        require(type >= TopAbs_COMPOUND && type <= TopAbs_VERTEX);
        if (type == TopAbs_VERTEX)
            check(in, "trrr", ofVertex);
        else if (type == TopAbs_EDGE)
            check(in, "tbbb", ofEdge);
        else if (type == TopAbs_FACE)
            check(in, "btsl", {});
        BinTools_ShapeSet::ReadShape(type, in.seekg(start), shape);
    }

    // Parts are counted from the end, and stand before what they belong to.
    void ReadSubs(TopoDS_Shape& part, std::istream& in, int count) override {
        constexpr char noMore = '*';
        const std::streampos start = in.tellg();
        if (const int orientation = in.get(); orientation != noMore) {
            const int fromEnd = number(in);
            require(orientation <= TopAbs_EXTERNAL && fromEnd > count - NbShapes() && fromEnd <= count);
            checkFields(in, "l");
        }
        BinTools_ShapeSet::ReadSubs(part, in.seekg(start), count);
    }

    // Whoever follows an outline expects both ends of each edge.
    void ReadFlagsAndSubs(TopoDS_Shape& shape, const TopAbs_ShapeEnum type, std::istream& in,
                          int count) override {
        BinTools_ShapeSet::ReadFlagsAndSubs(shape, type, in, count);
        if (type != TopAbs_EDGE)
            return;
        const TopoDS_Edge& edge = TopoDS::Edge(shape);
        require(!TopExp::FirstVertex(edge).IsNull() && !TopExp::LastVertex(edge).IsNull());
    }

    // Like blocks, shapes could nest or multiply without measure.
    void AddShapes(TopoDS_Shape& whole, const TopoDS_Shape& part) override {
        const Unfolded inner = unfolded[part.TShape().get()];
        Unfolded& outer = unfolded[whole.TShape().get()];
        outer = {outer.parts + inner.parts, std::max(outer.depth, inner.depth + 1)};
        require(outer.parts <= mostParts && outer.depth <= kDeepest);
        BinTools_ShapeSet::AddShapes(whole, part);
    }

private:
    static constexpr size_t kPartsPerByte = 100, kDeepest = 100;
    struct Unfolded {
        size_t parts = 1, depth = 0;
    };

    static void require(bool makesSense) {
        if (!makesSense)
            throw Standard_Failure();
    }

    static int number(std::istream& in) {
        int value = 0;
        BinTools::GetInteger(in, value);
        return value;
    }

    static double real(std::istream& in) {
        double value = 0;
        BinTools::GetReal(in, value);
        require(std::abs(value) <= ShapeNumbers::kFarthest);
        return value;
    }

    // A letter for each field: a real, a tolerance, a byte, the number of a curve, a flat curve, a surface or
    // a location, and "p" for both ends of what the curve before has of its parameter.
    void checkFields(std::istream& in, std::string_view fields) const {
        constexpr double kCoarsest = 10;
        const ShapeNumbers::Range* range = nullptr;
        for (char field : fields) {
            switch (field) {
            case 'b':
                in.ignore();
                break;
            case 'r':
                real(in);
                break;
            case 't':
                require(std::abs(real(in)) < kCoarsest);
                break;
            case 'p': {
                const double first = real(in);
                require(range && range->holds(first, real(in)));
                break;
            }
            case 'c':
            case 'f':
                range = &entry(field == 'c' ? numbers.curves : numbers.flatCurves, number(in));
                break;
            case 'l':
            case 's': {
                const int index = number(in), least = field == 's';
                require(index >= least && index <= (least ? numbers.surfaces : numbers.locations));
            }
            }
        }
    }
    static const ShapeNumbers::Range& entry(const std::vector<ShapeNumbers::Range>& table, int index) {
        require(index >= 1 && index <= int(table.size()));
        return table[index - 1];
    }

    // A head, then entries that each begin with their kind, up to a kind 0. Meshes are never written.
    void check(std::istream& in, const char* head, std::span<const char* const> kinds) const {
        checkFields(in, head);
        while (const size_t kind = in.get()) {
            require(kind <= kinds.size());
            checkFields(in, kinds[kind - 1]);
        }
    }

    std::unordered_map<const TopoDS_TShape*, Unfolded> unfolded;
    size_t mostParts;
    const ShapeNumbers numbers;
};

// Whether each edge runs where its faces say, and between its ends. The modeller takes that for granted, and
// may look for hours for what lies somewhere else.
bool fitsTogether(const TopoDS_Shape& shape) {
    constexpr double kNear = 0.1;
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
                if (!(onFace.Distance(point) < kNear))
                    return false;
            }
            for (const auto& [end, vertex] :
                 {std::pair(from, TopExp::FirstVertex(edge)), std::pair(to, TopExp::LastVertex(edge))}) {
                if (!curve.IsNull() && !(curve->Value(end).Distance(BRep_Tool::Pnt(vertex)) < kNear))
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
        BinTools::Write(shape, stream, false, false, BinTools_FormatVersion_CURRENT);
        thread_local Packer packer;
        return packer.pack(stream.view()).toHex();
    } catch (const Standard_Failure&) {
        return {};
    }
}

bool unpackShape(const QByteArray& digits, TopoDS_Shape& shape) {
    QByteArray packed = QByteArray::fromHex(digits);
    // The length that the packed bytes announce would be allocated at once.
    constexpr quint64 bestRatio = 1100;
    const quint64 announced = packed.size() < kLengthSize ? 0 : qFromBigEndian<quint32>(packed.constData());
    if (announced == 0 || announced > bestRatio * quint64(packed.size()))
        return false;
    std::string bytes(announced, '\0');
    uLongf length = announced;
    if (uncompress(reinterpret_cast<Bytef*>(bytes.data()), &length,
                   reinterpret_cast<const Bytef*>(packed.constData()) + kLengthSize,
                   uLong(packed.size() - kLengthSize)) != Z_OK ||
        length != announced)
        return false;
    try {
        std::istringstream stream(bytes);
        stream.exceptions(std::ios::failbit); // or the reader would go on behind the end
        CheckedShapeSet parts(bytes);
        parts.Read(stream);
        parts.ReadSubs(shape, stream, parts.NbShapes());
        return !shape.IsNull() && fitsTogether(shape.Located(TopLoc_Location()));
    } catch (const Standard_Failure&) {
        return false;
    } catch (const std::exception&) {
        return false;
    }
}
