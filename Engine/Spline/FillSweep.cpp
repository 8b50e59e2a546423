#include "Engine/Spline/FillSweep.h"

#include <algorithm>
#include <utility>

namespace quenrel {

namespace {

constexpr int32_t kNone = -1;

// A level line moves up from corner to corner. It knows the edges that cross it, from left to right, and how often the
// outline goes around what lies between them. Each filled stretch of the line carries a piece of the shape that grows
// upwards and never forks, so its triangles can be cut off as soon as a corner completes them.
class FillSweep {
public:
    bool Run(std::span<const GridPoint> outline, std::vector<uint32_t>& triangles) {
        _triangles = &triangles;
        _edges.clear();
        _links.clear();
        _pieces.clear();
        _stretches.clear();
        const uint32_t corners = FindCorners(outline);
        for (uint32_t corner = 0; corner < corners; ++corner) {
            if (!PassCorner(corner)) return false;
        }
        return true;
    }

private:
    enum class Side : int32_t { Left, Right };

    struct Corner {  // all points at one place
        GridPoint point;
        uint32_t first;  // in _order
    };
    struct Edge {
        GridPoint from;  // its lower end
        int32_t dx = 0, dy = 0;
        uint32_t to = 0;      // the corner at its upper end
        int32_t winding = 0;  // how often the outline goes up along it, less how often down
        int32_t right = 0;    // how often it goes around what lies to the right
        int32_t stretch = 0;  // that it borders

        int32_t Left() const { return right - winding; }
        bool IsBorder() const { return (right == 0) != (Left() == 0); }
    };
    // Of a piece, only those corners are kept that still wait for their triangles. They are all on one side.
    struct Link {
        uint32_t corner;
        int32_t below;
    };
    struct Piece {
        int32_t top;
        Side side;
    };
    // Where two pieces have met, both stay until the next corner tells where to cut between them.
    struct Stretch {
        int32_t leftPiece, rightPiece;
    };

    // Above 0 when the point lies to the left of the edge.
    static int64_t SideOfEdge(const Edge& edge, const GridPoint& point) {
        return int64_t{edge.dx} * (point.y - edge.from.y) - int64_t{edge.dy} * (point.x - edge.from.x);
    }

    uint32_t FindCorners(std::span<const GridPoint> outline) {
        const auto count = static_cast<uint32_t>(outline.size());
        if (_order.size() < count) {
            _order.resize(count);
            _cornerOf.resize(count);
            _corners.resize(count + 1);
        }
        for (uint32_t i = 0; i < count; ++i) {
            _order[i] = {static_cast<uint64_t>(outline[i].y) << 32 | static_cast<uint32_t>(outline[i].x), i};
        }
        std::sort(_order.begin(), _order.begin() + count, [](const Place& a, const Place& b) { return a.key < b.key; });
        uint32_t corners = 0;
        for (uint32_t i = 0; i < count; ++i) {
            if (i == 0 || _order[i].key != _order[i - 1].key) _corners[corners++] = {outline[_order[i].point], i};
            _cornerOf[_order[i].point] = corners - 1;
        }
        _corners[corners].first = count;
        _pointCount = count;
        return corners;
    }

    bool PassCorner(uint32_t corner) {
        const GridPoint& point = _corners[corner].point;
        const size_t first = FirstEdgeFrom(point);
        size_t changed = 1;
        if (const uint32_t next = OnlyWayUp(corner); next != 0) {  // the outline just goes on, as it nearly always does
            if (first == _edges.size() || _edges[first].to != corner) return false;
            Edge& edge = _edges[first];
            if (edge.IsBorder()) {
                edge.right != 0 ? AddLeft(edge.stretch, corner) : AddRight(edge.stretch, corner);
            }
            Lead(edge, corner, next);
        } else {
            size_t end = first;
            while (end < _edges.size() && _edges[end].to == corner) ++end;
            if (first == end && end < _edges.size() && SideOfEdge(_edges[end], point) == 0) return false;
            FindRisingEdges(corner);
            Join(corner, first, end);
            ReplaceEdges(first, end);
            changed = _rising.size();
        }
        // Neighbours that have just met must stay in order until one of them ends.
        const size_t last = std::min(first + changed + 1, _edges.size());
        for (size_t i = std::max<size_t>(first, 1); i < last; ++i) {
            if (!StayInOrder(_edges[i - 1], _edges[i])) return false;
        }
        return true;
    }

    // The first one that doesn't pass to the left of the point.
    size_t FirstEdgeFrom(const GridPoint& point) const {
        size_t first = 0, end = _edges.size();
        while (end - first > 8) {
            const size_t middle = (first + end) / 2;
            SideOfEdge(_edges[middle], point) < 0 ? first = middle + 1 : end = middle;
        }
        while (first < end && SideOfEdge(_edges[first], point) < 0) ++first;
        return first;
    }

    // Where the outline comes from below and goes on upwards, alone: the corner it goes to. Else 0.
    uint32_t OnlyWayUp(uint32_t corner) const {
        const uint32_t place = _corners[corner].first;
        if (_corners[corner + 1].first != place + 1) return 0;
        const auto [before, after] = Neighbours(_order[place].point);
        return (before < corner) == (after < corner) ? 0 : std::max(before, after);
    }

    std::pair<uint32_t, uint32_t> Neighbours(uint32_t point) const {
        return {_cornerOf[point > 0 ? point - 1 : _pointCount - 1], _cornerOf[point + 1 < _pointCount ? point + 1 : 0]};
    }

    void Lead(Edge& edge, uint32_t from, uint32_t to) const {
        edge.from = _corners[from].point;
        edge.dx = _corners[to].point.x - edge.from.x;
        edge.dy = _corners[to].point.y - edge.from.y;
        edge.to = to;
    }

    bool StayInOrder(const Edge& left, const Edge& right) const {
        if (left.to == right.to) return true;
        return left.to < right.to ? SideOfEdge(right, _corners[left.to].point) > 0
                                  : SideOfEdge(left, _corners[right.to].point) < 0;
    }

    // From left to right; edges with the same ends are one.
    void FindRisingEdges(uint32_t corner) {
        _rising.clear();
        for (uint32_t i = _corners[corner].first; i < _corners[corner + 1].first; ++i) {
            const auto [before, after] = Neighbours(_order[i].point);
            if (before > corner) AddRisingEdge(corner, before, -1);
            if (after > corner) AddRisingEdge(corner, after, 1);
        }
        std::erase_if(_rising, [](const Edge& edge) { return edge.winding == 0; });
    }

    void AddRisingEdge(uint32_t from, uint32_t to, int32_t winding) {
        size_t place = _rising.size();
        while (place > 0 && SideOfEdge(_rising[place - 1], _corners[to].point) > 0) --place;
        if (place > 0 && _rising[place - 1].to == to) {
            _rising[place - 1].winding += winding;
        } else {
            Edge& edge = *_rising.insert(_rising.begin() + static_cast<ptrdiff_t>(place), Edge());
            Lead(edge, from, to);
            edge.winding = winding;
        }
    }

    // Brings the stretches of the line past a corner where edges begin, end or branch.
    void Join(uint32_t corner, size_t first, size_t end) {
        const int32_t leftCount = first > 0 ? _edges[first - 1].right : 0;
        int32_t leftStretch = kNone, rightStretch = kNone;  // filled ones that go on beside the corner
        bool isOnBorder = false;
        for (size_t i = first; i < end; ++i) {
            const Edge& edge = _edges[i];
            if (!edge.IsBorder()) continue;
            isOnBorder = true;
            if (edge.right != 0) {
                rightStretch = edge.stretch;
            } else if (rightStretch != kNone) {  // it lay between two edges that end here
                EndStretch(rightStretch, corner);
                rightStretch = kNone;
            } else {
                leftStretch = edge.stretch;
                AddRight(leftStretch, corner);
            }
        }
        if (rightStretch != kNone) AddLeft(rightStretch, corner);

        int32_t count = leftCount;
        bool opensBorders = false;
        for (Edge& edge : _rising) {
            count += edge.winding;
            edge.right = count;
            opensBorders |= edge.IsBorder();
        }
        if (!opensBorders) {
            if (leftStretch != kNone && rightStretch != kNone) {
                _stretches[leftStretch].rightPiece = _stretches[rightStretch].rightPiece;
                BorderAfter(end).stretch = leftStretch;
            }
            return;
        }
        if (!isOnBorder && leftCount != 0) {
            leftStretch = BorderBefore(first).stretch;
            rightStretch = Split(leftStretch, corner);
            BorderAfter(end).stretch = rightStretch;
        }
        Edge* opened = nullptr;
        for (Edge& edge : _rising) {
            if (!edge.IsBorder()) continue;
            if (edge.right != 0) {
                opened = &edge;
            } else if (opened) {
                const int32_t piece = BeginPiece(corner);
                opened->stretch = edge.stretch = BeginStretch(piece);
                opened = nullptr;
            } else {
                edge.stretch = leftStretch;
            }
        }
        if (opened) opened->stretch = rightStretch;
    }

    Edge& BorderBefore(size_t edge) {
        while (!_edges[--edge].IsBorder()) {
        }
        return _edges[edge];
    }
    Edge& BorderAfter(size_t edge) {
        while (!_edges[edge].IsBorder()) ++edge;
        return _edges[edge];
    }

    void ReplaceEdges(size_t first, size_t end) {
        const size_t kept = std::min(end - first, _rising.size());
        std::copy_n(_rising.begin(), kept, _edges.begin() + static_cast<ptrdiff_t>(first));
        const auto place = _edges.begin() + static_cast<ptrdiff_t>(first + kept);
        if (kept < _rising.size()) {
            _edges.insert(place, _rising.begin() + static_cast<ptrdiff_t>(kept), _rising.end());
        } else {
            _edges.erase(place, _edges.begin() + static_cast<ptrdiff_t>(end));
        }
    }

    // --- stretches -------------------------------------------------------------------------------------------------

    int32_t BeginStretch(int32_t piece) {
        _stretches.push_back({piece, piece});
        return static_cast<int32_t>(_stretches.size()) - 1;
    }

    void AddLeft(int32_t stretch, uint32_t corner) {
        Stretch& s = _stretches[stretch];
        if (s.leftPiece != s.rightPiece) {
            EndPiece(s.leftPiece, corner);
            s.leftPiece = s.rightPiece;
        }
        Add(s.leftPiece, corner, Side::Left);
    }

    void AddRight(int32_t stretch, uint32_t corner) {
        Stretch& s = _stretches[stretch];
        if (s.leftPiece != s.rightPiece) {
            EndPiece(s.rightPiece, corner);
            s.rightPiece = s.leftPiece;
        }
        Add(s.rightPiece, corner, Side::Right);
    }

    void EndStretch(int32_t stretch, uint32_t corner) {
        const Stretch s = _stretches[stretch];
        EndPiece(s.leftPiece, corner);
        if (s.leftPiece != s.rightPiece) EndPiece(s.rightPiece, corner);
    }

    // A corner in the middle of a stretch, with a gap above it. Gives the stretch to the right of that.
    int32_t Split(int32_t stretch, uint32_t corner) {
        int32_t left = _stretches[stretch].leftPiece, right = _stretches[stretch].rightPiece;
        if (left == right) {  // cut it between this corner and its latest one
            const Piece piece = _pieces[left];
            const int32_t fresh = BeginPiece(_links[piece.top].corner);
            (piece.side == Side::Left ? left : right) = fresh;
        }
        Add(left, corner, Side::Right);
        Add(right, corner, Side::Left);
        _stretches[stretch] = {left, left};
        return BeginStretch(right);
    }

    // --- pieces ----------------------------------------------------------------------------------------------------

    int32_t BeginPiece(uint32_t corner) {
        _links.push_back({corner, kNone});
        _pieces.push_back({static_cast<int32_t>(_links.size()) - 1, Side::Left});
        return static_cast<int32_t>(_pieces.size()) - 1;
    }

    void Add(int32_t piece, uint32_t corner, Side side) {
        Piece& p = _pieces[piece];
        int32_t top = p.top;
        if (side != p.side) {
            CutAll(p, corner);
            _links[top].below = kNone;
        } else {
            for (int32_t below = _links[top].below; below != kNone; below = _links[top].below) {
                const int64_t turn = SideOf(_corners[_links[below].corner].point, _corners[_links[top].corner].point,
                                            _corners[corner].point);
                if (side == Side::Left ? turn >= 0 : turn <= 0) break;
                Cut(below, top, corner, side);
                top = below;
            }
        }
        _links.push_back({corner, top});
        p = {static_cast<int32_t>(_links.size()) - 1, side};
    }

    void EndPiece(int32_t piece, uint32_t corner) { CutAll(_pieces[piece], corner); }

    void CutAll(const Piece& piece, uint32_t corner) {
        int32_t top = piece.top;
        for (int32_t below = _links[top].below; below != kNone; below = _links[top].below) {
            Cut(below, top, corner, piece.side);
            top = below;
        }
    }

    void Cut(int32_t below, int32_t top, uint32_t corner, Side side) {
        const uint32_t a = _corners[_links[below].corner].point.vertex, b = _corners[_links[top].corner].point.vertex,
                       c = _corners[corner].point.vertex;
        const bool isLeft = side == Side::Left;
        _triangles->push_back(a);
        _triangles->push_back(isLeft ? c : b);
        _triangles->push_back(isLeft ? b : c);
    }

    struct Place {
        uint64_t key;  // height, then distance from the left
        uint32_t point;
    };
    std::vector<Place> _order;
    std::vector<Corner> _corners;     // in order
    std::vector<uint32_t> _cornerOf;  // of each point
    uint32_t _pointCount = 0;
    std::vector<Edge> _edges;   // that cross the line, from left to right
    std::vector<Edge> _rising;  // that begin at the present corner
    std::vector<Link> _links;
    std::vector<Piece> _pieces;
    std::vector<Stretch> _stretches;
    std::vector<uint32_t>* _triangles = nullptr;
};

}  // namespace

bool FillByCorners(std::span<const GridPoint> outline, std::vector<uint32_t>& triangles) {
    thread_local FillSweep sweep;  // keeps its memory
    return sweep.Run(outline, triangles);
}

}  // namespace quenrel
