-- What a new hardware catalogue holds. It is read only when there is no hardwarev482.mdb beside it.
-- The table of each kind, Explode and Addition exist by then: the program knows their columns.
-- A statement ends with the line that ends with a semicolon.

-- The nodes of the tree in the manager. A kind may have several tables. Command places an item.
CREATE TABLE HwMain (Id INTEGER PRIMARY KEY AUTOINCREMENT, class TEXT COLLATE NOCASE, name TEXT COLLATE NOCASE,
  IconId INTEGER, tablename TEXT COLLATE NOCASE, classname TEXT COLLATE NOCASE, Command TEXT COLLATE NOCASE,
  bmp BLOB, DrillBmp TEXT COLLATE NOCASE);
INSERT INTO HwMain (class, name, IconId, tablename, classname, Command, DrillBmp) VALUES
  ('連接件', '偏心件', 2, 'BiasConnector', 'BiasConnector', 'BiasDowelFix', 'BiasConnector.svg'),
  ('連接件', '四合一連接件', 2, 'FourInOne', 'FourInOne', '', ''),
  ('連接件', '角度單頭偏心件', 2, 'BiasAng1', 'BiasAng1', 'BAFix1', 'BiasAng1.svg'),
  ('連接件', '角度雙頭偏心件', 2, 'BiasAng2', 'BiasAng2', 'BAFix2', 'BiasAng2.svg'),
  ('連接件', '直線雙頭偏心件', 2, 'BiasLine2', 'BiasLine2', '', 'BiasLine2.svg'),
  ('連接件', '膨脹銷偏心件', 2, 'BiasPz', 'BiasPz', '', ''),
  ('連接件', '梯形直角連接件', 3, 'Degree90', 'Degree90', '', ''),
  ('連接件', '快裝連接件', 3, 'EasyAsm', 'EasyAsm', '', ''),
  ('連接件', '凸輪連接件', 3, 'CCamFitting', 'CCamFitting', '', ''),
  ('連接件', '台面連接件', 3, 'CTableBdLink', 'CTableBdLink', '', ''),
  ('連接件', '背板連接件', 3, 'CBackConnector', 'CBackConnector', '', ''),
  ('連接件', '圓榫', 5, 'Dowel', 'Dowel', 'BiasDowelFix', 'Dowel.svg'),
  ('連接件', '擱板銷', 5, 'ShelfDowel', 'ShelfDowel', 'ShelfFix', 'ShelfDowel.svg'),
  ('螺釘', '自攻螺釘', 4, 'Screw', 'Screw', '', ''),
  ('螺釘', '圓柱螺母螺釘', 4, 'CylinderScrew', 'CylinderScrew', '', ''),
  ('螺釘', '預埋螺母螺釘', 4, 'CapScrew', 'CapScrew', '', ''),
  ('螺釘', '木螺釘', 4, 'WoodScrew', 'WoodScrew', '', ''),
  ('螺釘', '直釘', 4, 'Nail', 'Nail', '', ''),
  ('螺釘', '對接螺釘', 4, 'ConnectScrew', 'ConnectScrew', '', ''),
  ('螺釘', '快裝螺釘', 4, 'EasyScrew', 'EasyScrew', '', ''),
  ('門用五金', '鉸鏈', 6, 'Hinge', 'Hinge', 'HingeFix', 'Hinge.svg'),
  ('門用五金', '玻璃門頭鉸', 6, 'Mthinge', 'MtHinge', '', ''),
  ('門用五金', '支撐鉸鏈', 6, 'CStabiloHinge', 'CStabiloHinge', '', ''),
  ('門用五金', '翻板鉸鏈', 6, 'CEverFix', 'CEverFix', '', ''),
  ('門用五金', '拉手', 9, 'FURHandle', 'FURHandle', 'HandleFix', 'FURHandle.svg'),
  ('門用五金', '鎖', 8, 'Lock', 'Lock', '', ''),
  ('門用五金', '連鎖', 8, 'CRowLockHardware', 'CRowLockHardware', '', ''),
  ('門用五金', '門碰', 13, 'CMarionetteHardware', 'CMarionetteHardware', '', ''),
  ('門用五金', '防塵條', 13, 'CDustProof', 'CDustProof', '', ''),
  ('滑動件', '抽屜滑道', 7, 'DrawerSlide', 'DrawerSlide', '', ''),
  ('滑動件', '移門滑道', 7, 'DoorSlide', 'DoorSlide', '', ''),
  ('滑動件', '移門滑輪', 7, 'DoorSlideWheel', 'DoorSlideWheel', '', ''),
  ('滑動件', '內藏門滑道', 7, 'HideDrSlide', 'HideDrSlide', '', ''),
  ('滑動件', '鍵盤架滑道', 7, 'CKBSlideJoint', 'CKBSlideJoint', '', ''),
  ('滑動件', '電視轉盤', 7, 'CTVSwivelJoint', 'CTVSwivelJoint', '', ''),
  ('支承件', '調節腳墊', 10, 'Underlay', 'UnderLay', '', ''),
  ('支承件', '活動輪', 10, 'Wheel', 'Wheel', '', ''),
  ('支承件', '桌腳', 10, 'CFeetHardware', 'CFeetHardware', '', ''),
  ('支承件', '柜腳', 10, 'CCabinetFootJoint', 'CCabinetFootJoint', '', ''),
  ('支承件', '吊碼', 13, 'CCabinFlap', 'CCabinFlap', '', ''),
  ('支承件', '吊柜掛片', 13, 'CCabSuspBracket', 'CCabSuspBracket', '', ''),
  ('配件', '挂衣杆', 11, 'ClothesRod', 'ClothesRod', '', ''),
  ('配件', '衣杆托', 11, 'ClothesRodHolder', 'ClothesRodHolder', '', ''),
  ('配件', '電線盒', 12, 'OutLet', 'Outlet', '', ''),
  ('配件', '筒燈', 12, 'Lamp', 'Lamp', '', ''),
  ('0', '附加五金件庫', 14, 'AsseHw', 'AsseHw', 'AsseHwFix', 'AsseHw.svg');

-- The model drawings of each kind, and their forms when taken apart. An item without a drawing takes one of its
-- kind's, so AsseHw has none here: such an assembly is placed as its components.
CREATE TABLE HwDwg (ClassName TEXT COLLATE NOCASE, DwgName TEXT COLLATE NOCASE, [Default] INTEGER,
  BomDwg TEXT COLLATE NOCASE);
CREATE INDEX HwDwg_Key ON HwDwg (DwgName);
INSERT INTO HwDwg VALUES
  ('BiasConnector', 'Hw$$_Bias01.dwg', 1, 'HwBOM$$_Bias01.dwg');

-- Items of 表2 may be attached to items of 表1.
CREATE TABLE HwRelation ([表1] TEXT COLLATE NOCASE, [規格1] TEXT COLLATE NOCASE, [表2] TEXT COLLATE NOCASE,
  [規格2] TEXT COLLATE NOCASE);

-- Columns that store a code, and the lists of those codes.
CREATE TABLE Hwdef (TableName TEXT COLLATE NOCASE, ColumnName TEXT COLLATE NOCASE, sSQL TEXT COLLATE NOCASE,
  AssocSourceColumn TEXT COLLATE NOCASE, AssocDesColumn TEXT COLLATE NOCASE);
INSERT INTO Hwdef VALUES
  ('DEGREE90', '銷數量', 'SELECT Code, Name FROM HwCode WHERE List = 1', 'Code', 'Name'),
  ('WHEEL', '孔數量', 'SELECT Code, Name FROM HwCode WHERE List = 2', 'Code', 'Name');
CREATE TABLE HwCode (List INTEGER, Code INTEGER, Name TEXT COLLATE NOCASE);
INSERT INTO HwCode VALUES
  (1, 1, '單銷'), (1, 2, '雙銷'),
  (2, 1, '單孔'), (2, 2, '兩孔'), (2, 3, '三孔'), (2, 4, '四孔'),
  (3, 0, '國產'), (3, 1, '進口');
INSERT INTO Hwdef
  SELECT tablename, '來源', 'SELECT Code, Name FROM HwCode WHERE List = 3', 'Code', 'Name'
  FROM (SELECT tablename FROM HwMain UNION VALUES ('Explode'), ('Addition'));

CREATE TABLE HwManOption (Id INTEGER PRIMARY KEY AUTOINCREMENT, LastUseTbl TEXT COLLATE NOCASE);
INSERT INTO HwManOption VALUES (1, '偏心件');

CREATE TABLE HwSetting (Id INTEGER PRIMARY KEY AUTOINCREMENT, Title TEXT COLLATE NOCASE, MaxWin INTEGER,
  FixReturn INTEGER, AlertNoDwg INTEGER);
INSERT INTO HwSetting VALUES (1, '五金件庫管理', 0, 0, 1);

-- Items of ordinary sizes to begin with.
INSERT INTO BiasConnector ([名稱], [代號], [規格], [價格], [說明], [模型名], d1, h1, d2, h2, d3, h3, [of]) VALUES
  ('偏心件', 'PX-18', '15x13.5', 0.6, '用于 18 mm 板', 'Hw$$_Bias01.dwg', 15, 13.5, 8, 34, 10, 11, 9),
  ('偏心件', 'PX-16', '15x12.5', 0.55, '用于 16 mm 板', 'Hw$$_Bias01.dwg', 15, 12.5, 8, 34, 10, 11, 8),
  ('偏心件', 'PX-12', '12x9.5', 0.45, '用于 12 mm 抽屜板', 'Hw$$_Bias01.dwg', 12, 9.5, 7, 24, 5, 8, 6);
INSERT INTO Dowel ([名稱], [代號], [規格], [價格], d1, h1, d2, h2) VALUES
  ('圓榫', 'YS-0830', '8x30', 0.05, 8, 20, 8, 12),
  ('圓榫', 'YS-0840', '8x40', 0.06, 8, 30, 8, 12),
  ('圓榫', 'YS-0625', '6x25', 0.04, 6, 18, 6, 9);
INSERT INTO BiasAng1 ([名稱], [代號], [規格], [價格], d1, h1, d2, h2, d3, h3, [of]) VALUES
  ('角度單頭偏心件', 'JD1-34', '15x34', 1.2, 15, 13.5, 8, 34, 5, 10, 9),
  ('角度單頭偏心件', 'JD1-24', '15x24', 1.1, 15, 13.5, 8, 24, 5, 10, 9);
INSERT INTO BiasAng2 ([名稱], [代號], [規格], [價格], d1, h1, [of], d2, h2) VALUES
  ('角度雙頭偏心件', 'JD2-34', '15x34', 1.8, 15, 13.5, 9, 8, 34),
  ('角度雙頭偏心件', 'JD2-24', '15x24', 1.6, 15, 13.5, 9, 8, 24);
INSERT INTO BiasLine2 ([名稱], [代號], [規格], [價格], d1, h1, d2, h2, [of]) VALUES
  ('直線雙頭偏心件', 'ZX-68', '15x68', 1.3, 15, 13.5, 8, 34, 9),
  ('直線雙頭偏心件', 'ZX-48', '15x48', 1.2, 15, 13.5, 8, 24, 9);
INSERT INTO ShelfDowel ([名稱], [代號], [規格], [價格], d1, h1, of1, [擱板開孔], [擱板孔方向], d2, h2, of2) VALUES
  ('擱板銷', 'GB-05', '5x16', 0.1, 5, 8, 2.5, 0, 0, 0, 0, 0),
  ('擱板銷', 'GB-06', '6x20', 0.12, 6, 10, 3, 0, 0, 0, 0, 0);
INSERT INTO Hinge ([名稱], [代號], [規格], [價格], d1, h1, C, [兩邊鉸杯], [開方形通孔], [開啟角度]) VALUES
  ('鉸鏈', 'JL-35', '35杯 110度', 4.5, 35, 12, 4, 0, 0, 110),
  ('鉸鏈', 'JL-35W', '35杯 165度', 9, 35, 12, 5, 0, 0, 165),
  ('鉸鏈', 'JL-26', '26杯 95度', 3, 26, 10, 3, 0, 0, 95);
INSERT INTO FURHandle ([名稱], [代號], [規格], [價格], [孔徑], [孔距], [開孔數量], [是否通孔], [孔深度], [顏色]) VALUES
  ('拉手', 'LS-96', '96', 6, 5, 96, 2, 1, 0, '銀色'),
  ('拉手', 'LS-128', '128', 7.5, 5, 128, 2, 1, 0, '銀色'),
  ('圓鈕', 'LS-01', 'D30', 3, 5, 0, 1, 1, 0, '黑色');
INSERT INTO DrawerSlide ([名稱], [代號], [規格], [價格], d1, h1, [開孔數], L1, L2, L3, [滑道長], [屜旁板開槽], [通孔]) VALUES
  ('抽屜滑道', 'HD-350', '350', 14, 5, 10, 3, 37, 96, 128, 350, 0, 0),
  ('抽屜滑道', 'HD-400', '400', 16, 5, 10, 3, 37, 96, 160, 400, 0, 0),
  ('抽屜滑道', 'HD-450', '450', 18, 5, 10, 3, 37, 96, 224, 450, 0, 0);
INSERT INTO WoodScrew ([名稱], [代號], [規格], [價格], d1, h1, d2) VALUES
  ('木螺釘', 'ML-3516', '3.5x16', 0.03, 2.5, 12, 4),
  ('木螺釘', 'ML-4030', '4x30', 0.04, 3, 14, 4.5);
INSERT INTO AsseHw (Id, [名稱], [代號], [規格], [價格], [說明], [模型名]) VALUES
  (1, '調整腳', 'TZ-100', 'H100', 2.5, '', 'Hw$$_Foot01.dwg'),
  (2, '腳墊組', 'JD-50', 'M8-D50', 1.1, '沒有自己的模型,以它的零件放置', '');
INSERT INTO Explode (MainId, TableName, [名稱], [代號], [規格], [價格], [數量]) VALUES
  (2, 'ASSEHW', '螺杆', 'LG-0840', 'M8x40', 0.4, 1),
  (2, 'ASSEHW', '腳墊', 'JD-5008', 'D50x8', 0.7, 1);
INSERT INTO Addition (MainId, TableName, [名稱], [代號], [規格], [價格], [數量]) VALUES
  (2, 'ASSEHW', '木螺釘', 'ML-3516', '3.5x16', 0.03, 4);
