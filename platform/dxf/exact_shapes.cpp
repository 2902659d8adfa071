#include "platform/dxf/exact_shapes.h"

#include <BinTools.hxx>
#include <BinTools_ShapeSet.hxx>
#include <Standard_Failure.hxx>
#include <TopExp.hxx>
#include <TopoDS.hxx>
#include <TopoDS_Edge.hxx>
#include <TopoDS_Vertex.hxx>

#include <QtEndian>

#include <climits>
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
        : mostParts(kPartsPerByte * bytes.size()), curves(announced(bytes, "Curves ")),
          flatCurves(announced(bytes, "Curve2ds ")), surfaces(announced(bytes, "Surfaces ")) {}

    void ReadShape(const TopAbs_ShapeEnum type, std::istream& in, TopoDS_Shape& shape) override {
        static constexpr const char* ofVertex[] = {"rcl", "rfsl", "rrsl"};
        static constexpr const char* ofEdge[] = {"clrr", "fslrr", "ffbslrr", "bslsl"};
        const std::streampos start = in.tellg();
        require(type >= TopAbs_COMPOUND && type <= TopAbs_VERTEX);
        if (type == TopAbs_VERTEX)
            check(in, "rrrr", ofVertex);
        else if (type == TopAbs_EDGE)
            check(in, "rbbb", ofEdge);
        else if (type == TopAbs_FACE)
            check(in, "brsl", {});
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

    // How many entries a table has. The least counts, so that a title hidden among the numbers gains nothing.
    static long announced(std::string_view bytes, std::string_view title) {
        long least = INT_MAX;
        for (size_t at = 0; (at = bytes.find(title, at)) != bytes.npos; at += title.size())
            least = std::min(least, std::atol(bytes.data() + at + title.size()));
        return least;
    }

    static int number(std::istream& in) {
        int value = 0;
        BinTools::GetInteger(in, value);
        return value;
    }

    // A letter for each field: real, byte, or the number of a curve, a flat curve, a surface, a location.
    void checkFields(std::istream& in, std::string_view fields) const {
        for (char field : fields) {
            if (field == 'r' || field == 'b') {
                in.ignore(field == 'r' ? sizeof(double) : 1);
                continue;
            }
            const int index = number(in);
            if (field == 'l')
                require(index >= 0 && index <= Locations().NbLocations());
            else
                require(index >= 1 && index <= (field == 'c'   ? curves
                                                : field == 'f' ? flatCurves
                                                               : surfaces));
        }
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
    long curves, flatCurves, surfaces;
};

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
    quint64 announced = packed.size() < kLengthSize ? 0 : qFromBigEndian<quint32>(packed.constData());
    if (announced == 0 || announced > bestRatio * quint64(packed.size()))
        return false;
    const std::string bytes = qUncompress(packed).toStdString();
    try {
        std::istringstream stream(bytes);
        stream.exceptions(std::ios::failbit); // or the reader would go on behind the end
        CheckedShapeSet parts(bytes);
        parts.Read(stream);
        parts.ReadSubs(shape, stream, parts.NbShapes());
        return !shape.IsNull();
    } catch (const Standard_Failure&) {
        return false;
    } catch (const std::exception&) {
        return false;
    }
}
