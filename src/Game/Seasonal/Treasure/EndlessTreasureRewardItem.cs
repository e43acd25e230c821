using Hopreel.Common.Gifts;
using Hopreel.Common.Ui.Map.Habits;
using Hopreel.Game.Shop;
using Hopreel.Game.Shop.Store;

namespace Hopreel.Game.Seasonal.Treasure;

/// <summary>
/// A treasure in the ground. It is half buried until the mole reaches it; then the player can take it, and a small flag takes its place.
/// </summary>
sealed class EndlessTreasureRewardItem : SceneObject
{
    /// <summary>Seconds until the lid of the chest opens.</summary>
    const float OpeningSeconds = .53f;

    /// <summary>Seconds within which all pictures of one kind of gift start to fly.</summary>
    const float LaunchSeconds = .4f;

    /// <summary>The maximum number of pictures that fly to the player for one kind of gift, however large its amount is.</summary>
    const int MaxFlyingPieces = 6;

    const float FlagScale = 1.3f,
        FootY = -92,
        ChestScale = .82f,
        GoodsSide = 170,
        AmountSize = 51,
        BuriedRise = 30,
        Side = 230,
        HeapY = FootY + 34;
    const float BesideDistance = 222,
        ThingsY = 66,
        PriceY = -80,
        PriceWidth = 216,
        BesideScale = .88f,
        TakeWidth = 270,
        LockSide = 62,
        LockX = 10,
        SmallGoodsSide = 78,
        SmallGoodsGap = 36;

    static readonly string[] flags = ["world/flag-gold", "world/flag-teal", "world/flag-red", "world/flag-violet"];

    readonly EndlessTreasurePresetSettings.Step step;
    readonly Button treasure;
    readonly Image heap = new("treasure/heap");
    readonly SceneObject things = new("Things") { Y = ThingsY };
    readonly KitSmallButton take = new(ButtonColour.Green, "Shop.Free", TakeWidth) { Name = "Treasure.Take", Y = PriceY };
    readonly Plate price = new() { Y = PriceY, Width = PriceWidth };
    Skeleton? chest;
    IAPProduct? product;
    int nextIndex;

    public EndlessTreasureRewardItem(int index, Action whenTapped)
    {
        (Index, step) = (index, Hunt.GetStep(index));
        (Anchor, Y, Height) = (Anchor.TopWide, Tunnel.GetPoint(index).Y, Tunnel.Pitch);
        float x = Tunnel.SideOf(index) * Tunnel.TreasureDistance;
        treasure = new Button
        {
            Name = $"Treasure {index + 1}",
            X = x,
            Size = new(Side),
            Silent = true,
            WhenClicked = whenTapped,
        };
        heap.Position = new(x, HeapY);
        take.Clicked += whenTapped;
        price.Add(
            new KitIcon("icons/lock", LockSide)
            {
                Anchor = Anchor.Left,
                X = LockX,
                Y = 6,
            }
        );
        price.Words.X = LockSide / 3;
        if (CostsMoney)
            foreach (var caption in (Caption[])[take.Word, price.Words])
                caption.SetText(() => product?.GetPrice() ?? "…");
        Add(treasure, heap, new SceneObject("Beside") { X = -Tunnel.SideOf(index) * BesideDistance, Children = [things, take, price] });
    }

    public int Index { get; }

    static EndlessTreasureController Hunt => EndlessTreasureController.Instance;

    /// <summary>Whether the treasure costs money.</summary>
    public bool CostsMoney => step.productID != "";

    /// <summary>Shows the treasure as still buried, ready to be taken, or already taken.</summary>
    /// <param name="nextIndex">Index of the next treasure to be taken.</param>
    public void Show(int nextIndex)
    {
        this.nextIndex = nextIndex;
        bool isTurn = nextIndex == Index,
            isGone = nextIndex > Index,
            staysShut = CostsMoney && !ShopFeature.SellsForMoney;
        (heap.Active, take.Active, price.Active) = (nextIndex < Index, isTurn && !staysShut, CostsMoney && !staysShut && nextIndex < Index);
        treasure.Touchable = !isGone;
        treasure.DestroyChildren();
        things.DestroyChildren();
        heap.DestroyChildren();
        chest = null;
        if (step.beside != "")
            things.Add(new SceneObject { Scale = BesideScale, Children = [new Image(step.beside) { Components = [new TapReaction("bubble")] }] });
        if (isGone)
            treasure.Add(new SceneObject { Scale = FlagScale, Children = [new Image(flags[Index % flags.Length]) { Components = [new Waving()] }] });
        else
            ShowTreasure(isTurn);
    }

    /// <summary>Shows how the mole uncovers the treasure.</summary>
    public void Uncover()
    {
        Show(Index);
        Add(Sparkle.Clods()).Position = heap.Position;
        treasure.ScaleFrom(.6f, .5f).Ease(Ease.OutBack);
        take.ScaleFrom(0, .3f).Ease(Ease.OutBack);
    }

    /// <summary>Lets the gifts fly to the player when the lid opens. If the player leaves before that, they still get the gifts.</summary>
    public void Give(List<PendingReward> rewards)
    {
        var from = treasure.WorldPosition;
        foreach (var reward in rewards)
            reward.IsFlying = true;
        App.After(chest == null ? 0 : OpeningSeconds, () =>
        {
            foreach (var reward in rewards)
                UIAnimationAssistant.main.Fly(reward, from, LaunchSeconds, MaxFlyingPieces);
        });
    }

    public void Open()
    {
        take.Active = false;
        chest?.Player.Play("open");
    }

    /// <summary>Replaces the treasure with a flag.</summary>
    public void ReplaceWithFlag()
    {
        Show(Index + 1);
        treasure.Add(Sparkle.Appear());
        treasure.Children[0].ScaleFrom(0, .4f).Ease(Ease.OutBack);
    }

    /// <summary>Shows that the treasure cannot be taken yet.</summary>
    public void ShowNotYet()
    {
        heap.ScaleFrom(1.1f, .35f).Ease(Ease.OutBounce);
        Sparkle.RiseAndFade(Add(new Caption("Treasure.NotYet", Styles.Gold) { Position = heap.Position }));
    }

    protected override void OnUpdate()
    {
        take.Interactable = !CostsMoney || product != null;
        take.IsPayable = product == null || IapController.Store.CanPay(product.Price);
        // Waits for the product, because its price arrives with the game server's offers. Then shows the treasure again.
        if (!CostsMoney || product != null || (product = Hunt.ProductAt(Index)) == null)
            return;
        Show(nextIndex);
        take.Word.OnLanguageSwitch();
        price.Words.OnLanguageSwitch();
    }

    void ShowTreasure(bool isTurn)
    {
        IReadOnlyList<Gift> gifts = CostsMoney ? product?.RewardsList ?? [] : step.reward.gifts;
        string box = CostsMoney ? StoreProductsData.Current.BoxOf(step.productID) : step.reward.box;
        if (box == "")
        {
            foreach (var gift in gifts)
            {
                // Shows a buried treasure's amount in front of the heap, and its icon high enough to be recognised behind it.
                treasure.Add(isTurn ? new GoodsIcon(gift.Goods, gift.Count, GoodsSide) : new KitIcon(gift.Goods.Icon, GoodsSide) { Y = BuriedRise });
                heap.Add(new Caption(() => gift.Goods.FormatAmount(gift.Count), Styles.Gold with { Size = AmountSize }));
            }
            return;
        }
        chest = treasure.Add(GiftPack.CreateBox(box));
        (chest.Y, chest.Scale) = (FootY, ChestScale);
        chest.Player.Play(isTurn ? "jump" : "loop");
        if (gifts.Count > 0)
            things.Add(
                new Row(SmallGoodsGap)
                {
                    Picture = App.Art.Get("kit/tooltip"),
                    Padding = new(54, 26, 54, 58),
                    Children = [.. gifts.Select(gift => new GoodsIcon(gift.Goods, gift.Count, SmallGoodsSide))],
                }
            );
    }
}
