/*
 * Hands out the objects of which tiles are made, and takes them back for reuse. Each template has
 * its own pool: Take draws a copy and marks it with its template, by which GiveBack finds the pool
 * again. Looks are searched among the layouts by asset id, falling back to plainer ones, and the
 * answers are kept until ForgetAssets. Show builds a layout as one sprite with details and
 * particles below it, while some buildings are copied whole from a template. DisposeOfTileView
 * returns the parts of a tile before the view itself.
 */
#include "views/tiles/TilePool.h"

#include "assets/BundleDownload.h"
#include "assets/BundleRegistry.h"
#include "core/scenes/ObjectUtils.h"
#include "diagnostics/VNOutput.h"
#include "engine/language/Random.h"
#include "engine/objects/Members.h"
#include "engine/particles/ParticleSystem.h"
#include "enums/Entities.h"
#include "enums/Terrains.h"
#include "views/tiles/BuildingValidator.h"
#include "views/tiles/PooledTile.h"
#include "views/tiles/TerrainValidator.h"

MEMBERS(TilePool, baseSpritePrefab, baseTileDataPrefab, HighEnd, Standard)
MEMBERS(TilePool::Prewarm, Tiles, TileData, PrefabBuildings, ParticleSystems)
MEMBERS(PooledTile, spriteRenderer)
MEMBERS(AdditionalMapSpriteData, IgnoreCapturableMaterial, DisableMaterialOffsetting)
MEMBERS(SimpleTileView)

namespace {

void Place(Transform& at, Vector3 position, Quaternion rotation, Vector3 scale) {
  at.SetLocalPosition(position);
  at.SetLocalRotation(rotation);
  at.SetLocalScale(scale);
}

// Puts layer, position and sorting layer back to those of the template, for the whole tree.
// Rotation, scale and the order within the layer are not touched.
void Restore(SceneObject& copy, const SceneObject& original) {
  copy.layer = original.layer;
  copy.GetTransform().SetLocalPosition(original.GetTransform().LocalPosition());
  const Handle<Renderer> shown = copy.Get<Renderer>(), before = original.Get<Renderer>();
  if (shown && before) shown->sortingLayer = before->sortingLayer;
  // Children are paired by their index; the smaller count keeps the walk within both trees should
  // one have more of them.
  const int children =
      std::min(copy.GetTransform().ChildCount(), original.GetTransform().ChildCount());
  for (int i = 0; i < children; ++i) {
    Restore(copy.GetTransform().Child(i).Object(), original.GetTransform().Child(i).Object());
  }
}

}  // namespace

void TilePool::OnCreate() {
  MonoSingleton::OnCreate();
  // A second pool stops here: it gets no holder and listens to no events.
  if (Instance != this) return;
  SceneObject& holder = SceneObject::New("free", GetTransform());
  holder.SetActive(false);
  free_ = holder.GetTransform();
  // What was missing may have come.
  BundleDownload::_onDownloadComplete += {this, &TilePool::ForgetAssets};
  BundleRegistry::_onClearCache += {this, &TilePool::ForgetAssets};
}

void TilePool::ForgetAssets() {
  // The three go together, since found_ points into the layouts. It also remembers what was not
  // found, which would otherwise hide content that has arrived since.
  layouts_.reset();
  found_.clear();
  sprites_.clear();
}

/// Empty ones where there are none.
const SerialisedTileInfo& TilePool::Layouts() {
  static const SerialisedTileInfo kNone;
  // A failed load is kept as well, as a null handle, so it is not tried and logged again for every
  // tile.
  if (!layouts_) layouts_ = SerialisedTileInfo::Load();
  return *layouts_ ? **layouts_ : kNone;
}

const TilePool::Prewarm& TilePool::Sizes() const {
  using enum FeatureSupport::FeatureType;
  return FeatureSupport::IsFeatureSupported(HighEndMapView) ? HighEnd : Standard;
}

TilePool::Pool* TilePool::Find(const SceneObject* prefab) {
  for (const auto& pool : pools_) {
    // A pool whose template is gone holds null too, so a search for null must not return it.
    if (pool->prefab.get() == prefab) return prefab ? pool.get() : nullptr;
  }
  return nullptr;
}

TilePool::Pool& TilePool::PoolOf(Kind kind, const SceneObject& prefab, int prewarm) {
  // The prewarm number counts only when the pool is made; for a known pool it is ignored.
  if (Pool* known = Find(&prefab)) return *known;
  // Each pool is allocated by itself, so references to it stay valid when the vector grows.
  pools_.push_back(std::make_unique<Pool>(
      Pool{kind, &prefab, GameObjectPool(prefab.name, free_, prefab, prewarm)}));
  return *pools_.back();
}

SceneObject& TilePool::Take(Kind kind, const SceneObject& prefab, Handle<Transform> parent,
                            int prewarm) {
  SceneObject& part = PoolOf(kind, prefab, prewarm).copies.TakeFromPool();
  Handle<PooledPart> mark = part.Get<PooledPart>();
  // A copy fresh from its template has no mark yet. It keeps the mark for good, so this happens
  // once for each.
  if (!mark) {
    mark = part.Add<PooledPart>();
    mark->copyOf = &prefab;
  }
  // Only parts flagged as moved pay for the walk through their tree, and the flag is cleared for
  // the next user. It comes before SetParent, which then keeps the restored local position.
  if (std::exchange(mark->wasMoved, false)) Restore(part, prefab);
  part.GetTransform().SetParent(parent, Transform::Keep::Local);
  return part;
}

void TilePool::GiveBack(SceneObject& part) {
  const Handle<PooledPart> mark = part.Get<PooledPart>();
  Pool* pool = mark ? Find(mark->copyOf.get()) : nullptr;
  // The template may have gone with its bundle.
  pool ? pool->copies.ReturnToPool(part) : part.Destroy();
}

void TilePool::Fill() {
  // Asks for no prewarming when the pool is made, since Fill sets the number right after.
  PoolOf(Kind::Tiles, baseSpritePrefab->Object(), 0).copies.Fill(Sizes().Tiles);
  PoolOf(Kind::TileData, baseTileDataPrefab->Object(), 0).copies.Fill(Sizes().TileData);
}

void TilePool::CleanPools() {
  for (const auto& pool : pools_) pool->copies.CleanPool();
  // Copies of a dropped pool may still be in use. GiveBack finds no pool for them and destroys
  // them.
  std::erase_if(pools_, [](const auto& pool) { return !pool->prefab; });
}

std::string TilePool::GetDebugString() const {
  // The form gets the copies created, those in use and the pool's name. With 120 created and 80 in
  // use, the tiles read "Tile pool 120 / 80".
  auto list = [this](Kind kind, std::string_view form) {
    std::string text;
    for (const auto& pool : pools_) {
      const GameObjectPool& copies = pool->copies;
      if (pool->kind != kind) continue;
      text += Format(form, copies.CountCreated(), copies.CountInUse(), copies.Name());
    }
    return text;
  };
  return list(Kind::Tiles, "Tile pool {0} / {1}") +
         list(Kind::TileData, " Tile data pool {0} / {1}") +
         "\nParticles: " + list(Kind::Particles, " {2}: {0} / {1}") +
         "\nPrefabs: " + list(Kind::Prefabs, " {2}: {0} / {1}") +
         "\nOverlays: " + list(Kind::Overlays, " {2}: {0} / {1}");
}

Handle<Sprite> TilePool::GetSprite(std::int32_t id) {
  // The id of an AssetId that was never set; there is nothing to load.
  if (id == -1) return {};
  auto known = sprites_.find(id);
  if (known == sprites_.end()) {
    // A sprite that could not be loaded is remembered too, so the registry is asked once for each
    // id until ForgetAssets.
    known = sprites_.emplace(id, BundleRegistry::LoadAsset<Sprite>(id)).first;
  }
  return known->second;
}

PooledTile& TilePool::DrawFromPool(Handle<Transform> parent) {
  return *Take(Kind::Tiles, baseSpritePrefab->Object(), parent, 0).Get<PooledTile>();
}

void TilePool::SetTileMaterial(SpriteRenderer& renderer, bool capturable, bool allowOffsetting) {
  renderer.sharedMaterial = capturable ? &capturableMaterial : &nonCapturableMaterial;
  // Capturable sprites take the odd order just above their even one: 4 becomes 5, and 5 becomes 4
  // again when the tile can't be captured. As the old remainder is taken off first, repeated calls
  // on a reused sprite don't add up.
  if (!allowOffsetting) return;
  // Layouts use the even ones.
  renderer.sortingOrder += (capturable ? 1 : 0) - renderer.sortingOrder % 2;
}

void PooledTile::Apply(const SpriteLayout& layout, bool capturable) {
  Place(GetTransform(), layout.Position, {}, layout.Scale);
  spriteRenderer->sprite = TilePool::Instance->GetSprite(layout.Sprite.value);
  // This also switches a renderer on again that Show had switched off for its last user.
  spriteRenderer->SetEnabled(bool(spriteRenderer->sprite));
  spriteRenderer->colour = layout.Colour;
  spriteRenderer->flipX = layout.FlipX;
  spriteRenderer->flipY = layout.FlipY;
  spriteRenderer->sortingLayer = layout.Layer;
  spriteRenderer->sortingOrder = layout.OrderInLayer;
  // Has to follow the sorting order, which it shifts according to the material.
  TilePool::Instance->SetTileMaterial(*spriteRenderer,
                                      capturable || layout.IgnoreCapturableMaterial,
                                      !layout.DisableMaterialOffsetting);
}

Handle<SceneObject> TilePool::Show(const TileLayout* layout, Handle<Transform> parent,
                                   bool capturable, Parts parts) {
  // With anything but Parts::All, sprites that lie on the ground are left out.
  const auto isShown = [&](const SpriteLayout& sprite) {
    return (parts == Parts::All || !sprite.Lies()) && IsSupported(sprite.FeatureRequired);
  };
  if (!layout) return {};
  // Nothing is drawn from the pool for a layout without visible parts. Particles count here even
  // if the device turns out not to support them.
  const bool isEmpty = !isShown(*layout) && layout->Particles.empty() &&
                       std::ranges::none_of(layout->SpriteDetails, isShown);
  if (isEmpty) return {};
  PooledTile& tile = DrawFromPool(parent);
  tile.Apply(*layout, capturable);
  // The tile's own sprite may be hidden while its details or particles are shown: they hang below
  // it and need it as their parent.
  if (!isShown(*layout)) tile.spriteRenderer->SetEnabled(false);
  for (const ParticleLayout& effect : layout->Particles) AddParticles(effect, tile.GetTransform());
  for (const SpriteLayout& detail : layout->SpriteDetails) {
    if (isShown(detail)) DrawFromPool(tile.GetTransform()).Apply(detail, capturable);
  }
  return tile.Object();
}

void TilePool::AddParticles(const ParticleLayout& layout, Transform& parent) {
  if (!IsSupported(layout.FeatureRequired)) return;
  const Handle<SceneObject> effect = GetParticleSystem(layout.ParticleObject.value, parent);
  if (!effect) return;
  Place(effect->GetTransform(), layout.Position, layout.Rotation, layout.Scale);
  const Handle<ParticleSystem> system = effect->Get<ParticleSystem>();
  system->sortingLayer = layout.Layer;
  system->sortingOrder = layout.OrderInLayer;
  // Comes last, when place and sorting are set.
  effect->SetActive(true);
}

Handle<SceneObject> TilePool::GetParticleSystem(std::int32_t id, Handle<Transform> parent) {
  const auto prefab = BundleRegistry::LoadComponentAndCache<ParticleSystem>(id);
  if (!prefab) {
    VNOutput::LogError(Format("Error: Particle system with crc {0} not found", id));
    return {};
  }
  SceneObject& effect = Take(Kind::Particles, prefab->Object(), parent, Sizes().ParticleSystems);
  const Handle<ParticleSystem> system = effect.Get<ParticleSystem>();
  // Spreads the starts over one lifetime, so that equal effects on many tiles don't run in step.
  system->startDelay = Random::Range(0.f, system->startLifetime);
  system->emits = prefab->emits;  // whoever had it before may have switched it off
  return effect;
}

template <class Look>
const TileLayout* TilePool::Remember(std::int32_t type, int subType, int level, int edges,
                                     Look look) {
  // A new key starts as null and is filled by look. Null is a valid answer and is kept, so a vain
  // search, along with its log message, happens once. While look runs it must not clear found_, or
  // place would dangle.
  const auto [place, isNew] = found_.try_emplace({type, subType, level, edges});
  if (isNew) place->second = look();
  return place->second;
}

// The pointer leads into the map, so it lasts only as long as the layouts do.
static const TileLayout* In(const SerialisedTileInfo::Layouts& layouts, std::int32_t id) {
  const auto found = layouts.find(id);
  return found == layouts.end() ? nullptr : &found->second;
}

const TileLayout* TilePool::FindGround(int subType, int degradationLevel, Edges light) {
  return Remember(int(Terrains::Base), subType, degradationLevel, int(light), [&] {
    const auto find = [&](Edges edges) {
      return In(Layouts().MapBases,
                TerrainValidator::CalculateCRC(Terrains::Base, subType, degradationLevel, edges));
    };
    // Ground without a picture for these edges takes the one without edges, and null if that is
    // missing too.
    const TileLayout* own = find(light);
    return own ? own : find(Edges::None);
  });
}

const TileLayout* TilePool::FindTopper(Terrains terrain, int subType, int degradationLevel,
                                       Edges matchingEdges) {
  return Remember(int(terrain), subType, degradationLevel, int(matchingEdges), [&] {
    // Bare land has something strewn on it here and there.
    const bool mayBeBare = terrain == Terrains::None || terrain == Terrains::NoneB;
    // From the closest look to the plainest. Subtype 2, degradation 1 and edges 3 on land try
    // "-2-1-3", "-2-1-1", "-2-1", "-0-1-3", "-0-1-1", "-0-1" and last "-0-0".
    const struct {
      int subType, degradationLevel;
      Edges edges;
    } choices[] = {{subType, degradationLevel, matchingEdges},
                   {subType, degradationLevel, TileEdges::SimplifyEdges(matchingEdges)},
                   {subType, degradationLevel, Edges::None},
                   {0, degradationLevel, matchingEdges},
                   {0, degradationLevel, TileEdges::SimplifyEdges(matchingEdges)},
                   {0, degradationLevel, Edges::None},
                   {0, 0, Edges::None}};
    for (const auto& choice : choices) {
      const std::int32_t id = TerrainValidator::CalculateCRC(terrain, choice.subType,
                                                             choice.degradationLevel, choice.edges);
      const TileLayout* found = In(Layouts().MapToppers, id);
      // Bare land leaves after the first choice, found or not, so it neither falls back nor logs
      // an error.
      if (found || mayBeBare) return found;
    }
    VNOutput::LogError("Missing terrain tile. No suitable default found." + EnumName(terrain) +
                       std::to_string(subType));
    // The cast gives both returns of the lambda the same type, which its deduced result needs.
    return static_cast<const TileLayout*>(nullptr);
  });
}

const TileLayout* TilePool::FindBuilding(Entities type, int level, int subType,
                                         bool alternateVersion) {
  if (type == Entities::None) return nullptr;
  // The answer is kept under the level asked for: if level 3 falls back to level 1, the next
  // request for 3 gets it without a search. The version takes the place of the edges in the key.
  return Remember(int(type), subType, level, alternateVersion, [&] {
    return BuildingValidator::FindFirst(
        type, level, subType, alternateVersion,
        [&](std::int32_t id, bool) { return In(Layouts().MapBuildings, id); });
  });
}

Handle<SceneObject> TilePool::GetMapBase(std::int32_t id, Handle<Transform> parent,
                                         bool capturable) {
  return Show(In(Layouts().MapBases, id), parent, capturable);
}

Handle<SceneObject> TilePool::GetMapTopper(Terrains terrain, int subType, int degradationLevel,
                                           Edges matchingEdges, Handle<Transform> parent,
                                           bool capturable, Parts parts) {
  return Show(FindTopper(terrain, subType, degradationLevel, matchingEdges), parent, capturable,
              parts);
}

Handle<SceneObject> TilePool::GetMapBuilding(Entities type, int level, int subType,
                                             bool alternateVersion, Handle<Transform> parent,
                                             bool capturable, Parts parts) {
  const bool hasTemplate = std::ranges::count(Layouts().NonSerialisedEntityTypes, type) > 0;
  if (!hasTemplate) {
    return Show(FindBuilding(type, level, subType, alternateVersion), parent, capturable, parts);
  }
  // The search itself builds the object: ShowPrefab returns null without drawing anything where an
  // id has no template, and the first copy it returns ends the search.
  return BuildingValidator::FindFirst(
      type, level, subType, alternateVersion,
      [&](std::int32_t id, bool) { return ShowPrefab(id, parent, capturable); });
}

Handle<SceneObject> TilePool::ShowPrefab(std::int32_t id, Handle<Transform> parent,
                                         bool capturable) {
  const auto prefab = BundleRegistry::LoadComponentAndCache<BuildingValidator>(
      id, BundleRegistry::Errors::Suppressed);
  if (!prefab) return {};
  SceneObject& building = Take(Kind::Prefabs, prefab->Object(), parent, Sizes().PrefabBuildings);
  // Runs for reused copies too, since the last user may have left them with the other material and
  // order.
  for (const Handle<SpriteRenderer>& sprite : building.GetAllInChildren<SpriteRenderer>()) {
    const auto own = sprite->Object().Get<AdditionalMapSpriteData>();
    SetTileMaterial(*sprite, capturable || (own && own->IgnoreCapturableMaterial),
                    !(own && own->DisableMaterialOffsetting));
  }
  return building;
}

SimpleTileView& TilePool::GetSimpleTileView(Transform& parent, Vector3 localPosition,
                                            Quaternion rotation) {
  SceneObject& view = Take(Kind::TileData, baseTileDataPrefab->Object(), parent, 0);
  // The position is relative to the parent, the rotation is not. Both are set after Take, which
  // has put the view below its parent.
  view.GetTransform().SetLocalPosition(localPosition);
  view.GetTransform().SetRotation(rotation);
  return *view.Get<SimpleTileView>();
}

void TilePool::DisposeOfTileView(SimpleTileView& view) {
  // The view may be handed out again, and must not point to parts that by then belong to other
  // tiles.
  view.Content = nullptr;
  GiveBackWhole(view.Object());
}

void TilePool::GiveBackWhole(SceneObject& part) {
  // Emptied first, so that the next user gets it without the parts of this one.
  DisposeOfPooledData(part);
  GiveBack(part);
}

void TilePool::DisposeOfPooledData(SceneObject& tile) {
  // The innermost first, so that nothing takes others along into its pool.
  std::vector<Transform*> parts = std::move(spareParts_);
  ObjectUtils::GetAllChildren_LeafFirst(tile.GetTransform(), parts);
  for (Transform* part : parts) {
    SceneObject& object = part->Object();
    // What has no mark either belongs to a template's copy and goes back with it, or came from
    // elsewhere and is destroyed below.
    if (!object.Get<PooledPart>()) continue;
    // Pooled children have already left by now, as the walk began at the leaves.
    if (object.Get<PooledTile>()) ObjectUtils::DestroyChildren(object);  // what others put there
    GiveBack(object);
  }
  parts.clear();
  // Keeps the vector's memory for the next call. It is moved out during the walk, so that a call
  // from within would get a list of its own.
  spareParts_ = std::move(parts);
  // What is still here came from no pool.
  ObjectUtils::DestroyChildren(tile);
}
