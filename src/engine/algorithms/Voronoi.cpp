#include "engine/algorithms/Voronoi.h"

#include "engine/algorithms/StableSort.h"
#include "engine/math/GMath.h"

#include <algorithm>
#include <array>
#include <stdexcept>
#include <string>

namespace engine {
namespace {

constexpr int MAX_SITES = 24;
constexpr int MAX_ROOT = 5;  // Of the number of sites.

struct Site {
    Coords coord;
    int number;
};

struct End {
    Coords coord;
    bool isKnown = false;
};

// The line a*x + b*y = c halfway between two sites, with a or b being 1.
struct Edge {
    double a;
    double b;
    double c;
    const Site* below;
    const Site* above;  // In the order of the sweep.
    End ends[2];
};

// A place on the beach line where the arcs of two sites meet: the left or the right half of their edge.
struct Halfedge {
    Edge* edge = nullptr;  // None for both ends of the beach line.
    int side = 0;          // 0: left, 1: right.
    bool deleted = false;
    Halfedge* left = nullptr;
    Halfedge* right = nullptr;

    // Where it meets its right neighbour, if it does, and how far the sweep is then.
    bool hasEvent = false;
    Coords vertex;
    double eventY = 0;
    int eventPlace = 0;
    Halfedge* nextEvent = nullptr;
};

double distance(const Coords& a, const Coords& b) { return (a - b).Length(); }

// From the bottom up, then from left to right.
bool isBefore(const Coords& a, const Coords& b) {
    return GMath::Less(a.Y, b.Y) || (GMath::Compare(a.Y, b.Y) && GMath::Less(a.X, b.X));
}

bool isRightOf(const Halfedge& half, const Coords& point) {
    const Edge& edge = *half.edge;
    const Coords top = edge.above->coord;
    const bool isRightOfTop = GMath::Greater(point.X, top.X);
    if (isRightOfTop && half.side == 0) return true;
    if (!isRightOfTop && half.side == 1) return false;

    const double dx = point.X - top.X, dy = point.Y - top.Y;
    bool above;
    if (GMath::Compare(edge.a, 1)) {
        const bool isFalling = GMath::Less(edge.b, 0);
        bool isCertain;
        if (isRightOfTop != isFalling) {
            above = GMath::GreaterOrEqual(dy, edge.b * dx);
            isCertain = above;
        } else {
            above = GMath::Greater(point.X + point.Y * edge.b, edge.c) != isFalling;
            isCertain = !above;
        }
        if (!isCertain) {
            const double width = top.X - edge.below->coord.X;
            above = GMath::Less(edge.b * (dx * dx - dy * dy), width * dy * (1 + 2 * dx / width + edge.b * edge.b)) !=
                    isFalling;
        }
    } else {
        const double edgeY = edge.c - edge.a * point.X;
        const double toEdge = point.Y - edgeY, edgeToTop = edgeY - top.Y;
        above = GMath::Greater(toEdge * toEdge, dx * dx + edgeToTop * edgeToTop);
    }
    return half.side == 0 ? above : !above;
}

// A line sweeps over the sites towards +y. Behind it runs the beach line: arcs, each as far from its site as from the
// sweep. Where an arc shrinks to nothing between its neighbours, two edges of the diagram end and a new one begins.
class Sweep {
public:
    Sweep(std::span<const Coords> sites, double minX, double maxX, double minY, double maxY,
          std::vector<GraphEdge>& result)
        : _minX(minX), _maxX(maxX), _minY(minY), _maxY(maxY), _result(result), _siteCount(int(sites.size())) {
        if (GMath::Greater(_minX, _maxX)) std::swap(_minX, _maxX);
        if (GMath::Greater(_minY, _maxY)) std::swap(_minY, _maxY);
        sortSites(sites);

        const int root = GMath::Floor(GMath::Sqrt(_siteCount + 4.0));
        _eventPlaces = 4 * root;
        _beachPlaces = 2 * root;
        _leftEnd = createHalfedge(nullptr, 0);
        _rightEnd = createHalfedge(nullptr, 0);
        _leftEnd->right = _rightEnd;
        _rightEnd->left = _leftEnd;
        _beach[0] = _leftEnd;
        _beach[_beachPlaces - 1] = _rightEnd;
    }

    void run() {
        for (int next = 1;;) {
            const Halfedge* event = firstEvent();
            const bool isSiteNext =
                next < _siteCount && (!event || isBefore(_sites[next].coord, {event->vertex.X, event->eventY}));
            if (isSiteNext)
                handleSite(_sites[next++]);
            else if (event)
                handleVertex();
            else
                break;
        }
        for (const Halfedge* half = _leftEnd->right; half != _rightEnd; half = half->right) clip(*half->edge);
    }

private:
    void sortSites(std::span<const Coords> sites) {
        double maxX = sites[0].X, maxY = sites[0].Y;
        _lowestX = maxX;
        _lowestY = maxY;
        for (int i = 0; i < _siteCount; ++i) {
            const Coords& site = sites[i];
            _sites[i] = {site, i};
            if (GMath::Less(site.X, _lowestX)) _lowestX = site.X;
            if (GMath::Greater(site.X, maxX)) maxX = site.X;
            if (GMath::Less(site.Y, _lowestY)) _lowestY = site.Y;
            if (GMath::Greater(site.Y, maxY)) maxY = site.Y;
        }
        _width = maxX - _lowestX;
        _height = maxY - _lowestY;
        std::span<Site> sorted(_sites.data(), _siteCount);
        stableSort(sorted, [](const Site& a, const Site& b) { return isBefore(a.coord, b.coord); });
        // Of two on the same spot one is enough: there is no line halfway between them.
        const auto isSame = [](const Site& a, const Site& b) { return a.coord == b.coord; };
        _siteCount = int(std::unique(sorted.begin(), sorted.end(), isSame) - sorted.begin());
    }

    void handleSite(const Site& site) {
        Halfedge* left = findLeftOf(site.coord);
        Edge* edge = bisect(*siteRightOf(*left), site);
        Halfedge* leftHalf = insertRightOf(left, edge, 0);
        if (Coords meeting; intersect(*left, *leftHalf, meeting)) {
            removeEvent(*left);
            insertEvent(*left, meeting, site.coord);
        }
        Halfedge* rightHalf = insertRightOf(leftHalf, edge, 1);
        if (Coords meeting; intersect(*rightHalf, *rightHalf->right, meeting))
            insertEvent(*rightHalf, meeting, site.coord);
    }

    void handleVertex() {
        Halfedge* left = firstEvent();
        removeEvent(*left);
        Halfedge* right = left->right;
        if (right == _rightEnd) return;  // Never seen, but comparisons within a tolerance promise nothing.
        Halfedge* before = left->left;
        const Site* bottom = siteLeftOf(*left);
        const Site* top = siteRightOf(*right);
        const Coords vertex = left->vertex;
        setEnd(*left->edge, left->side, vertex);
        setEnd(*right->edge, right->side, vertex);
        removeFromBeach(*left);
        removeEvent(*right);
        removeFromBeach(*right);

        int side = 0;
        if (GMath::Greater(bottom->coord.Y, top->coord.Y)) {
            std::swap(bottom, top);
            side = 1;
        }
        Edge* edge = bisect(*bottom, *top);
        Halfedge* half = insertRightOf(before, edge, side);
        setEnd(*edge, 1 - side, vertex);
        if (Coords meeting; intersect(*before, *half, meeting)) {
            removeEvent(*before);
            insertEvent(*before, meeting, bottom->coord);
        }
        if (Coords meeting; intersect(*half, *half->right, meeting)) insertEvent(*half, meeting, bottom->coord);
    }

    // ---- Events, by height: a table of places, each with a sorted chain.

    void insertEvent(Halfedge& half, const Coords& vertex, const Coords& site) {
        half.hasEvent = true;
        half.vertex = vertex;
        half.eventY = vertex.Y + distance(vertex, site);
        half.eventPlace =
            std::clamp(GMath::Floor((half.eventY - _lowestY) / _height * _eventPlaces), 0, _eventPlaces - 1);
        _firstPlace = std::min(_firstPlace, half.eventPlace);

        const auto isAfter = [&](const Halfedge& other) {
            return GMath::Greater(half.eventY, other.eventY) ||
                   (GMath::Compare(half.eventY, other.eventY) && GMath::Greater(vertex.X, other.vertex.X));
        };
        Halfedge** link = &_events[half.eventPlace];
        while (*link && isAfter(**link)) link = &(*link)->nextEvent;
        half.nextEvent = *link;
        *link = &half;
        ++_eventCount;
    }

    void removeEvent(Halfedge& half) {
        if (!half.hasEvent) return;
        Halfedge** link = &_events[half.eventPlace];
        while (*link != &half) link = &(*link)->nextEvent;
        *link = half.nextEvent;
        half.hasEvent = false;
        --_eventCount;
    }

    Halfedge* firstEvent() {
        if (_eventCount == 0) return nullptr;
        while (!_events[_firstPlace]) ++_firstPlace;
        return _events[_firstPlace];
    }

    // ---- The beach line: a list from left to right, entered through a table of places.

    Halfedge* createHalfedge(Edge* edge, int side) {
        Halfedge& half = _halfedges[_halfedgeCount++];
        half = {};
        half.edge = edge;
        half.side = side;
        return &half;
    }

    Halfedge* insertRightOf(Halfedge* left, Edge* edge, int side) {
        Halfedge* half = createHalfedge(edge, side);
        half->left = left;
        half->right = left->right;
        left->right->left = half;
        left->right = half;
        return half;
    }

    static void removeFromBeach(Halfedge& half) {
        half.left->right = half.right;
        half.right->left = half.left;
        half.deleted = true;
    }

    Halfedge* lookUp(int place) {
        if (place < 0 || place >= _beachPlaces) return nullptr;
        if (_beach[place] && _beach[place]->deleted) _beach[place] = nullptr;
        return _beach[place];
    }

    Halfedge* findLeftOf(const Coords& point) {
        const int place = std::clamp(GMath::Floor((point.X - _lowestX) / _width * _beachPlaces), 0, _beachPlaces - 1);
        Halfedge* half = lookUp(place);
        for (int away = 1; !half; ++away) {
            half = lookUp(place - away);
            if (!half) half = lookUp(place + away);
        }
        if (half == _leftEnd || (half != _rightEnd && isRightOf(*half, point))) {
            do half = half->right;
            while (half != _rightEnd && isRightOf(*half, point));
            half = half->left;
        } else {
            do half = half->left;
            while (half != _leftEnd && !isRightOf(*half, point));
        }
        if (place > 0 && place < _beachPlaces - 1) _beach[place] = half;
        return half;
    }

    const Site* siteLeftOf(const Halfedge& half) const {
        if (!half.edge) return &_sites[0];
        return half.side == 0 ? half.edge->below : half.edge->above;
    }
    const Site* siteRightOf(const Halfedge& half) const {
        if (!half.edge) return &_sites[0];
        return half.side == 0 ? half.edge->above : half.edge->below;
    }

    static bool intersect(const Halfedge& first, const Halfedge& second, Coords& meeting) {
        if (!first.edge || !second.edge || first.edge->above == second.edge->above) return false;
        const Edge& e1 = *first.edge;
        const Edge& e2 = *second.edge;
        const double determinant = e1.a * e2.b - e1.b * e2.a;
        if (GMath::Compare(determinant, 0)) return false;
        meeting = {(e1.c * e2.b - e2.c * e1.b) / determinant, (e2.c * e1.a - e1.c * e2.a) / determinant};

        // Each half-edge is only one half of its line; the one whose upper site is lower decides.
        const Halfedge& lower = isBefore(e1.above->coord, e2.above->coord) ? first : second;
        const bool isRight = GMath::GreaterOrEqual(meeting.X, lower.edge->above->coord.X);
        return lower.side == (isRight ? 1 : 0);
    }

    // ---- Edges

    Edge* bisect(const Site& below, const Site& above) {
        Edge& edge = _edges[_edgeCount++];
        const Coords way = above.coord - below.coord;
        const double c = (way.X * way.X + way.Y * way.Y) * 0.5 + (way.X * below.coord.X + way.Y * below.coord.Y);
        const auto size = [](double value) { return GMath::Greater(value, 0) ? value : -value; };
        if (GMath::Greater(size(way.X), size(way.Y)))
            edge = {1, way.Y / way.X, c / way.X, &below, &above, {}};
        else
            edge = {way.X / way.Y, 1, c / way.Y, &below, &above, {}};
        return &edge;
    }

    void setEnd(Edge& edge, int side, const Coords& end) {
        edge.ends[side] = {end, true};
        if (edge.ends[1 - side].isKnown) clip(edge);
    }

    void clip(const Edge& edge) {
        constexpr double MIN_DISTANCE = 3;
        if (GMath::Less(distance(edge.below->coord, edge.above->coord), MIN_DISTANCE)) return;

        // Both kinds of line are the same with x and y exchanged: at = c - slope * along.
        const bool isSteep = GMath::Compare(edge.a, 1);
        const double slope = isSteep ? edge.b : edge.a;
        const double minAlong = isSteep ? _minY : _minX, maxAlong = isSteep ? _maxY : _maxX;
        const double minAt = isSteep ? _minX : _minY, maxAt = isSteep ? _maxX : _maxY;
        const auto alongOf = [&](const End& end) { return isSteep ? end.coord.Y : end.coord.X; };

        const bool isTurned = isSteep && GMath::GreaterOrEqual(edge.b, 0);
        const End& first = edge.ends[isTurned ? 1 : 0];
        const End& second = edge.ends[isTurned ? 0 : 1];
        double along1 = minAlong, along2 = maxAlong;
        if (first.isKnown && GMath::Greater(alongOf(first), minAlong)) along1 = alongOf(first);
        if (second.isKnown && GMath::Less(alongOf(second), maxAlong)) along2 = alongOf(second);
        if (GMath::Greater(along1, maxAlong) || GMath::Less(along2, minAlong)) return;

        double at1 = edge.c - slope * along1, at2 = edge.c - slope * along2;
        if ((GMath::Greater(at1, maxAt) && GMath::Greater(at2, maxAt)) ||
            (GMath::Less(at1, minAt) && GMath::Less(at2, minAt)))
            return;
        const auto bringInside = [&](double& along, double& at) {
            if (GMath::Greater(at, maxAt))
                at = maxAt;
            else if (GMath::Less(at, minAt))
                at = minAt;
            else
                return;
            along = (edge.c - at) / slope;
        };
        bringInside(along1, at1);
        bringInside(along2, at2);
        if (isSteep)
            _result.push_back({at1, along1, at2, along2, edge.below->number, edge.above->number});
        else
            _result.push_back({along1, at1, along2, at2, edge.below->number, edge.above->number});
    }

    double _minX;
    double _maxX;
    double _minY;
    double _maxY;
    std::vector<GraphEdge>& _result;

    // Over n sites there are at most 2n vertices. Each removes two half-edges and makes one, with an edge of its own.
    int _siteCount;
    int _edgeCount = 0;
    int _halfedgeCount = 0;
    std::array<Site, MAX_SITES> _sites;
    std::array<Edge, 3 * MAX_SITES> _edges;
    std::array<Halfedge, 4 * MAX_SITES + 2> _halfedges;

    double _lowestX;
    double _lowestY;
    double _width;
    double _height;

    std::array<Halfedge*, 4 * MAX_ROOT> _events{};
    int _eventPlaces;
    int _firstPlace = 0;
    int _eventCount = 0;
    std::array<Halfedge*, 2 * MAX_ROOT> _beach{};
    int _beachPlaces;
    Halfedge* _leftEnd;
    Halfedge* _rightEnd;
};

}  // namespace

void generateVoronoi(std::span<const Coords> sites, double minX, double maxX, double minY, double maxY,
                     std::vector<GraphEdge>& edges) {
    edges.clear();
    if (sites.size() < 2) return;
    if (sites.size() > MAX_SITES)
        throw std::runtime_error("too many sites for a Voronoi diagram: " + std::to_string(sites.size()));
    Sweep(sites, minX, maxX, minY, maxY, edges).run();
}

}  // namespace engine
