-- What a new product database holds. It is read once, when the installation has no Quotation.mdb yet.
-- A statement ends with the line that ends with a semicolon.

-- dwgname is the block name of a library drawing, or its whole path. A product without pictures shows those
-- of its drawing. An empty type or code (cpbm) is stored as 'null'.
CREATE TABLE ProductInfo ([number] INTEGER PRIMARY KEY, [cpbm] TEXT COLLATE NOCASE, [name] TEXT COLLATE NOCASE,
  [type] TEXT COLLATE NOCASE, [standard] TEXT COLLATE NOCASE, [color] TEXT COLLATE NOCASE,
  [unit] TEXT COLLATE NOCASE, [unitprice] DOUBLE, [material] TEXT COLLATE NOCASE, [explain] TEXT COLLATE NOCASE,
  [dwgname] TEXT COLLATE NOCASE, [class] TEXT COLLATE NOCASE, [colorpic] TEXT COLLATE NOCASE,
  [framepic] TEXT COLLATE NOCASE, [kiv_origin] TEXT);
CREATE INDEX ProductInfo_Class ON ProductInfo ([class]);
CREATE INDEX ProductInfo_Drawing ON ProductInfo ([dwgname]);

-- 辦公桌1400 is sold in two finishes, so a quotation asks which is meant; 會客椅 has no product yet.
INSERT INTO ProductInfo ([number], [cpbm], [name], [type], [standard], [color], [unit], [unitprice], [material],
  [explain], [dwgname], [class]) VALUES
  (1, 'D1401', '辦公桌', 'OD-14', '1400x700x750', '淺橡木', '張', 4200, '三聚氰胺板', '桌面厚25,含走線孔', '辦公桌1400', '辦公桌'),
  (2, 'D1402', '辦公桌', 'OD-14V', '1400x700x750', '胡桃木', '張', 5600, '木皮貼面板', '桌面厚25,實木封邊', '辦公桌1400', '辦公桌'),
  (3, 'D1601', '辦公桌', 'OD-16', '1600x700x750', '淺橡木', '張', 4800, '三聚氰胺板', '桌面厚25,含走線孔', '辦公桌1600', '辦公桌'),
  (4, 'D2401', '會議桌', 'MT-24', '2400x1200x750', '淺橡木', '張', 12800, '三聚氰胺板', '可坐八人', '會議桌2400', '辦公桌'),
  (5, 'E0701', '半圓桌端', 'TE-R', '350x700x750', '淺橡木', '件', 1500, '三聚氰胺板', '', '半圓桌端700', '辦公桌'),
  (6, 'E0702', '扇形桌端', 'TE-Q', '700x700x750', '淺橡木', '件', 1900, '三聚氰胺板', '', '扇形桌端700', '辦公桌'),
  (7, 'C0601', '職員椅', 'SC-60', '600x600x950', '藍色', '張', 2350, '布面', '氣壓升降', '職員椅', '辦公椅'),
  (8, 'F0901', '文件柜', 'FC-90', '900x450x1800', '淺灰', '個', 6500, '三聚氰胺板', '雙門,附鎖', '文件柜900', '文件柜'),
  (9, 'F0401', '活動柜', 'MP-40', '400x500x600', '淺灰', '個', 2200, '三聚氰胺板', '三抽,附鎖', '活動柜400', '文件柜'),
  (10, 'S0001', '直沙發', 'SF-S', '560x630x720', '藍色', '件', 3600, '布面', '', '直沙發', '沙發'),
  (11, 'S0002', '轉角沙發', 'SF-C', '630x630x720', '藍色', '件', 4300, '布面', '', '轉角沙發', '沙發'),
  (12, 'S0003', '外弧沙發', 'SF-O', 'R912x630x720', '藍色', '件', 4600, '布面', '45度', '外弧沙發', '沙發'),
  (13, 'S0004', '內弧沙發', 'SF-I', 'R751x630x720', '藍色', '件', 4600, '布面', '45度', '內弧沙發', '沙發'),
  (14, 'A0001', '鍵盤架', 'KB-60', '600x280', '黑色', '付', 450, '鋼板', '', '', '配件'),
  (15, 'A0002', '走線槽', 'CT-10', '100x60', '銀色', '米', 185.5, '鋁合金', '', '', '配件');

-- A screen's price is that of a piece, or of a square metre when the quotation goes by area.
INSERT INTO ProductInfo ([number], [cpbm], [name], [type], [standard], [color], [unit], [unitprice], [material],
  [explain], [dwgname], [class]) VALUES
  (16, 'P1201', '布面屏風', 'PF-12', '1200x1200x50', '淺灰', '塊', 2400, '布面', '鋁合金框', '', '屏風單元'),
  (17, 'P1501', '半玻璃屏風', 'PG-15', '1200x1500x50', '淺灰', '塊', 3200, '布面,玻璃', '上層透明玻璃', '', '屏風單元'),
  (18, 'P1502', '木紋屏風', 'PW-15', '1200x1500x50', '淺橡木', '塊', 2800, '三聚氰胺板', '鋁合金框', '', '屏風單元');

-- Kitchen cells that are built from boards. The run editor gives a cell its model.
INSERT INTO ProductInfo ([number], [cpbm], [name], [type], [standard], [color], [unit], [unitprice], [material],
  [explain], [dwgname], [class]) VALUES
  (19, 'K0101', '地柜', 'KG-80', '800x550x670', '白色', '台', 680, '三聚氰胺板', '', '', '廚柜單元'),
  (20, 'K0201', '吊柜', 'KW-80', '800x380x670', '白色', '台', 520, '三聚氰胺板', '', '', '廚柜單元');

-- Kitchen units and accessories of the library.
INSERT INTO ProductInfo ([number], [cpbm], [name], [type], [standard], [color], [unit], [unitprice], [material],
  [explain], [dwgname], [class]) VALUES
  (21, 'K0102', '雙門地柜', 'BD-80', '800x550x670', '淺橡木', '台', 760, '三聚氰胺板', '一塊層板', '雙門地柜800', '廚柜單元'),
  (22, 'K0103', '抽屜地柜', 'BW-60', '600x550x670', '淺橡木', '台', 980, '三聚氰胺板', '三抽', '抽屜地柜600', '廚柜單元'),
  (23, 'K0202', '雙門吊柜', 'WD-80', '800x380x670', '淺橡木', '台', 590, '三聚氰胺板', '一塊層板', '雙門吊柜800', '廚柜單元'),
  (24, 'K0301', '水槽', 'SK-70', '724x424x180', '銀色', '套', 860, '不銹鋼', '雙槽,含龍頭', '水槽', '廚柜配件'),
  (25, 'K0302', '爐具', 'GH-66', '710x410x45', '黑色', '台', 1280, '鋼化玻璃', '雙頭燃氣', '爐具', '廚柜配件');

-- A product that is quoted by hand has no drawing to take its pictures from. These lie below LIB.
UPDATE ProductInfo SET [colorpic] = CASE [class]
    WHEN '廚柜單元' THEN '家具設計圖庫\櫥柜'
    WHEN '廚柜配件' THEN '櫥柜\智能定位配件'
    ELSE '辦公家具\' || IIF([dwgname] LIKE '%桌端%', '桌端', [class]) END || '\'
  WHERE [dwgname] <> '';
UPDATE ProductInfo SET [colorpic] = [colorpic] || [dwgname] || '.jpg',
  [framepic] = [colorpic] || 'KivXk_' || [dwgname] || '.jpg' WHERE [dwgname] <> '';

-- The largest number that was ever given to a product.
CREATE TABLE MaxNum (MaxNumber INTEGER);
INSERT INTO MaxNum SELECT MAX([number]) FROM ProductInfo;

-- The last of the products above. A database that notes a smaller one gets those that are new at the next start.
PRAGMA user_version = 25;
